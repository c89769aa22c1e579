/*
 * Shows the options of one hero and decides for the growth and retirement tiles whether they can
 * be used and which reason they give if not. Show builds the popup, and refresh works out the
 * tiles again from the roster, the settings and the unlocked features. Growing and retiring both
 * end by leaving the popup; a screen that should follow waits in _afterwards until closeComplete.
 */
#include "game/features/roster/HeroOptionPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/Texts.h"
#include "game/heroes/Farewell.h"
#include "game/heroes/UI_ItemDescBubble.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TweenHelper.h"

#include <array>

COMPONENT(GrowthTile)
COMPONENT(HeroOptionPopupController)

void GrowthTile::onCreated() {
    // The sentence is read at the press, so it is the one that the latest show has set.
    UI_ItemDescBubble::showWhilePressed(*reason, [this] { return BubbleText{_sentence, {}}; });
}
void GrowthTile::show(bool open, std::string text, std::string sentence) {
    object().component<Button>()->setTouchable(open);
    // The test must come before the text is moved into the label.
    reason->object().setActive(!text.empty());
    reasonLabel->setText(std::move(text));
    _sentence = std::move(sentence);
}

HeroOptionPopupController* HeroOptionPopupController::Show(UserHeroPtr hero) {
    // Callers must expect null here, as HeroInventoryLayer does.
    if (!hero || !hero->heroData) return nullptr;
    auto& popup = PopupZManager::Create<HeroOptionPopupController>("HeroOptionPopup");
    popup.popupName = PopupName::POPUP_HERO_OPTION;
    popup.setHero(std::move(hero), true);
    // closeComplete moves the bar back, so the two calls belong together.
    LobbySceneController::GetInstance().bars().moveTopToHeroOptionPopup(false);
    PopupZManager::ShowOnce(popup);
    return &popup;
}

void HeroOptionPopupController::refresh() {
    HeroDetailPopupController::refresh();
    auto members = UserHeroTeam::GetUserHeroIdsFromTeam();
    bool inUse = std::ranges::find(members, userHero()->userHeroId) != members.end();
    // Only a change touches the label; otherwise every refresh would start its fading again.
    if (inUse != preservedLabel->object().activeSelf()) {
        preservedLabel->object().setActive(inUse);
        if (inUse) TweenHelper::FadeInOut(*preservedLabel, 1, 0.2f);
    }
    showGrowth();
    showRetirement(inUse);
}

namespace {
constexpr int topGrade = 5;

std::string sentence(std::string_view key, std::string_view reason) {
    return filled(localised(key), {localised(reason)});
}
} // namespace

void HeroOptionPopupController::showGrowth() {
    auto& hub = LobbySceneController::GetInstance();
    auto settings = LocalSettingData::current();
    auto& hero = *userHero();
    bool atTop = hero.heroData->grade == topGrade;
    bool evolves =
        std::ranges::any_of(settings->evolveDataList, [&](auto& row) { return row->evolve_from == hero.heroId; });
    // An empty text means that the way is open. A hero of grade 5 has none, even if a row of
    // evolveDataList starts from him.
    std::string stays = evolves && !atTop ? "" : localised("[[hero_growth_no_path]]");
    evolveButton->show(stays.empty(), stays, stays);
    skillUpgradeButton->show(settings->skillDataList.find(hero.heroData->active_skill_id) != nullptr);

    // The first reason that fits is shown. A hero of grade 4 reads that the feature isn't open as
    // long as it is locked, and only afterwards that he needs five stars.
    if (hero.swallowCount >= settings->maxSwallowCount())
        swallowButton->show(false, localised("[[common_max]]"), localised("[[common_max]]"));
    else if (!hub.isFeatureUnlocked("hero_awake"))
        swallowButton->show(false, localised("[[common_not_open]]"),
                            sentence("[[common_unlock_tips]]", hub.getMapNameToUnlockFeature("hero_awake")));
    else if (!atTop)
        swallowButton->show(false, localised("[[hero_tile_five_stars]]"),
                            sentence("[[common_enable_tips]]", "[[hero_reaching_five_stars]]"));
    else
        swallowButton->show(true);
}

void HeroOptionPopupController::showRetirement(bool inUse) {
    auto& hero = *userHero();
    auto& hub = LobbySceneController::GetInstance();
    if (!hub.isFeatureUnlocked("hero_retire"))
        return retireButton->show(false, localised("[[common_not_open]]"),
                                  sentence("[[common_unlock_tips]]", hub.getMapNameToUnlockFeature("hero_retire")));
    // The order decides here too: a locked hero who is in a team shows the team as the reason.
    // Without a reason the tile can be used.
    std::string_view reason;
    if (inUse)
        reason = "[[hero_tile_in_team]]";
    else if (hero.locked)
        reason = "[[hero_tile_locked]]";
    else if (hero.heroData->grade == topGrade)
        reason = "[[hero_tile_stays]]";
    retireButton->show(reason.empty(), localised(reason),
                       sentence("[[common_disenable_tips]]", "[[common_retire_disable_des]]"));
}

void HeroOptionPopupController::OnSwallowBtnClick() {
    auto& hub = LobbySceneController::GetInstance();
    if (!hub.isFeatureUnlocked("hero_swallow")) return hub.showFeatureLockedPopup("hero_swallow");
    grow("HeroUpgradeLayer", 2);
}

void HeroOptionPopupController::grow(std::string screen, int tabIdx) {
    // The id is copied, because the popup may be gone when this runs.
    _afterwards = [screen = std::move(screen), tabIdx, id = userHero()->userHeroId] {
        LobbySceneController::GetInstance().open(screen, {{"tabIdx", tabIdx}, {"preSelectedUserHeroId", id}});
    };
    leave(PopupButton::RIGHT);
}

void HeroOptionPopupController::OnRetireBtnClick() {
    // A second tap while the question or the request is still open does nothing.
    if (!runsRoutine("retire")) start(retire(), "retire");
}

Routine HeroOptionPopupController::retire() {
    co_await settle(); // he may have been unlocked just now
    int id = userHero()->userHeroId;
    // He is looked up again after the wait, as he may have left the roster or still be locked.
    if (auto hero = UserHeroList::current()->find(id); !hero || hero->locked) co_return; // the server refused it
    auto& chips = LocalSettingData::current()->heroRetireRewardChipCountDict;
    // The dictionary has the grade as text for its key, so grade 4 looks for "4". If there is no
    // entry, the question shows "?" as the amount.
    auto* count = chips.if_contains(std::to_string(userHero()->heroData->grade));
    auto question = farewellTo(std::array{id}) + "\n" +
                    filled(localised("[[popup_retire_hero]]"), {count ? ObjectExtensions::ToText(*count) : "?"});
    if (co_await GeneralPopupController::Ask(question, "[[popup_retire_hero_title]]") != PopupButton::RIGHT) co_return;
    // If the request fails, the popup stays open and the hero remains.
    if (!co_await ServerConnection::GetInstance().ask(ActionHeroRetire({id}), IfRefused::AskAgain)) co_return;
    SoundZManager::Play("#sfx_003");
    leave(PopupButton::RIGHT);
}

void HeroOptionPopupController::closeComplete() {
    HeroDetailPopupController::closeComplete();
    LobbySceneController::GetInstance().bars().moveTopToHeroOptionPopup(true);
    // The next screen opens only after the popup has closed and the layers are idle. A popup
    // closed in another way has nothing stored and just goes.
    if (_afterwards) LayerController::GetInstance().whenIdle(std::move(_afterwards));
}
