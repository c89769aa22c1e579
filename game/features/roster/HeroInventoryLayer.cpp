/*
 * Shows all heroes of the player and what can be done with them: open one's options, sell some or
 * buy places. The list belongs either to useHeroes or to the selling mode, and endSelling gives it
 * back. While an options popup is open or a retired hero fades, refresh leaves the list alone;
 * untilClosed waits for the popup, runs the farewell if the hero is gone and refreshes afterwards.
 */
#include "game/features/roster/HeroInventoryLayer.h"

#include "engine/base/AtEnd.h"
#include "game/core/InfoWatch.h"
#include "game/core/ObjectExtensions.h"
#include "game/features/roster/HeroOptionPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/FXLManager.h"
#include "game/ui/TweenHelper.h"

#include <fmt/format.h>

COMPONENT(HeroInventoryLayer)
LOBBY_SCREEN(HeroInventoryLayer, {.backKey = BackKey::Home, // the pages of one hero lead back here
                                  .whenBelow = WhenBelow::Refill,
                                  .background = BGTag::StageMap,
                                  .backButton = false,
                                  .music = "#bgm_2"})

void HeroInventoryLayer::init(const LayerInfo& info) {
    auto values = valuesOf<HeroInventoryLayerInfo>(info);
    _wanted = values.userHeroId;
    _leadsBack = values.leadsBack;
    // This must be known before endSelling, whose call of useHeroes depends on it.
    _learning = tutorialNeedsHeroes();
    heroSellTabCollider->object().setActive(heroSellController->component<HeroListMode>() &&
                                            LobbySceneController::GetInstance().isFeatureUnlocked("hero_sell"));
    // Selling is off at the start, and the list gets its normal handlers by the same way as after
    // a sale.
    endSelling();
}

void HeroInventoryLayer::onStart() {
    HeroRoster::watch(this, [this] { refresh(); });
    InfoController::GetInstance().watch<User>(this, [this](const User&) { refresh(); });
}

void HeroInventoryLayer::useHeroes() {
    auto& heroes = *tableViewController;
    heroes.filterGroup = FilterHelper::FilterGroup::HeroEdit;
    heroes.defaults = {ElementMask::ALL_ELEMENTS, _learning ? SortMode::Attack : SortMode::Level};
    // A filter set earlier could hide the hero whom the tutorial needs.
    if (_learning) FilterHelper::ResetFilter(heroes.filterGroup);
    heroes.showsDetail = !_learning;
    // It stays 0 outside the tutorial. During it, this hero isn't marked as in use even if he is
    // in a team.
    int starter = 0; // he is what the tutorial speaks of
    if (_learning)
        if (auto* hero = LocalSettingData::current()->newbieHeroDict.if_contains("newbie_hero_1"))
            starter = ObjectExtensions::ToInt(*hero);
    // The set is read whenever marks are made, so refresh only has to fill it anew before it
    // updates the list.
    heroes.marksOf = [this, starter](const UserHero& hero, HeroMarks& marks) {
        marks.inUse = _heroesInUse.contains(hero.userHeroId) && hero.heroId != starter;
    };
    heroes.heroTapped.set([this](const UserHeroPtr& hero) { showHeroOptions(hero); });
    heroes.OnComplete.set([this] { alternateInfo(); });
}

void HeroInventoryLayer::Show() {
    LobbyScreen::Show();
    if (_leadsBack) LobbySceneController::GetInstance().bars().setTopBarBackBtnEnabled(true, [this] { back(); });
    refresh();
}

void HeroInventoryLayer::onBackKey() {
    _leadsBack ? back() : LobbyScreen::onBackKey();
}

Routine HeroInventoryLayer::showing() {
    // The panel is hidden only if the wanted hero is really there, so the list doesn't show up
    // before his popup. OnShowDone makes it visible again in either case.
    if (UserHeroList::current()->find(_wanted)) mPanel->setAlpha(0); // his page comes at once
    return LobbyScreen::showing();
}

void HeroInventoryLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    // The id is cleared as it is used, so his popup doesn't open again when the screen is shown
    // once more.
    showHeroOptions(UserHeroList::current()->find(std::exchange(_wanted, 0)));
    mPanel->setAlpha(1);
}

void HeroInventoryLayer::refresh() {
    auto roster = UserHeroList::current();
    amountValueLabel->setText(fmt::format("{}/{}", roster->size(), User::current()->hero_limit));
    // The amount above is always up to date, but the list must keep the icon of a retired hero, as
    // sayGoodbye still looks for it.
    if (_options || _farewell) return; // it covers the list; whoever retires there leaves it afterwards
    auto members = UserHeroTeam::GetUserHeroIdsFromTeam();
    _heroesInUse = {members.begin(), members.end()};
    tableViewController->update({roster->begin(), roster->end()});
}

void HeroInventoryLayer::alternateInfo() {
    using enum SortMode;
    constexpr SortMode values[] = {Rarity, CriticalRate, HP, Attack, CriticalPower, MergeMaterial, ID, HeroCount};
    auto mode = tableViewController->setting().sortMode;
    // Sorted by one of these, the info goes between that value and the level. Sorted by level
    // itself, there is nothing to change between.
    if (std::ranges::find(values, mode) != std::end(values)) tableViewController->animateFilterInfo({mode, Level});
}

void HeroInventoryLayer::onAddClick() {
    ShopManager::GetInstance().buy(ShopUserItem::HeroLimit);
}

void HeroInventoryLayer::onHeroSellClick() {
    // A second tap during the sale must not hand over the list again.
    if (heroSellController->activeSelf()) return;
    heroSellController->setActive(true);
    heroSellController->component<HeroListMode>()->useHeroes(*tableViewController, [self = Ref(this)] {
        if (!self) return;
        self->endSelling();
        self->refresh();
    });
}

void HeroInventoryLayer::endSelling() {
    heroSellController->setActive(false);
    heroSellTabCollider->set(false);
    tableViewController->spaceBelow = 0;
    useHeroes();
}

void HeroInventoryLayer::showHeroOptions(const UserHeroPtr& hero) {
    if (!hero || !UserHeroList::current()->find(hero->userHeroId)) return; // he has just said goodbye
    _options = HeroOptionPopupController::Show(hero);
    // Show gives null for a hero without data, and then there is nothing to wait for.
    if (_options) start(untilClosed(hero->userHeroId));
}

Routine HeroInventoryLayer::untilClosed(int userHeroId) {
    // The reference becomes empty when the popup is gone. Whether the hero retired is then read
    // from the roster, not from the popup.
    co_await until([this] { return !_options; });
    if (!UserHeroList::current()->find(userHeroId)) {
        _farewell = true;
        // The block ends before the refresh below, so the flag is off again by then; otherwise
        // refresh would leave the list as it was.
        AtEnd over([this] { _farewell = false; }); // also if the player goes elsewhere meanwhile
        co_await sayGoodbye(userHeroId);
    }
    refresh();
}

// He fades, and what he leaves flies into the bag.
Routine HeroInventoryLayer::sayGoodbye(int userHeroId) {
    Ref<UI_HeroIconNode> icon = tableViewController->iconOf(userHeroId);
    // Without an icon in the list there is nothing to fade, and untilClosed goes straight on to
    // its refresh.
    if (!icon) co_return;
    co_await seconds(1);
    if (auto* effect = FXLManager::playGFX("GFX0259", &icon->object(), static_cast<int>(RenderLayer::UI)))
        effect->setSortingOrder(5, true);
    auto fading = fadeTo(*icon->iconSprite, 0, 0.5f);
    // It runs at the end and also if the routine is dropped halfway. The fading is stopped first,
    // so that it can't change the alpha after it is set back to 1.
    AtEnd back([icon, fading]() mutable { // the picture shows somebody else next
        fading.stop();
        if (icon) icon->iconSprite->setAlpha(1);
    });
    co_await fading;
    TweenHelper::GFXFlyAndBurst(icon->object().worldPosition(),
                                LobbySceneController::GetInstance().bars().rewardTargets().backpack);
    co_await seconds(0.5);
}
