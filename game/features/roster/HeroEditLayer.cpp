/*
 * Runs the screen with the tabs for teams, heroes, selling and the book. init builds the team
 * pages, connects the tabs and opens the wanted one; showTab switches the nodes and sets up the
 * hero list, which browsing and selling share. Changes of the roster or the user lead to refresh,
 * which updates the amount, the list and the existing team pages.
 */
#include "game/features/roster/HeroEditLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoWatch.h"
#include "game/features/roster/HeroDictionaryLayer.h"
#include "game/features/roster/HeroInventoryLayer.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroDetail.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/widgets/GridRows.h"

#include <fmt/format.h>

COMPONENT(HeroEditLayer)
LOBBY_SCREEN(HeroEditLayer,
             {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap, .backButton = false, .music = "#bgm_2"})

namespace {
// These values are indices into hubTabs, so their order must be the same.
enum Tab : std::size_t { Teams, Heroes, Selling, Book };
}

void HeroEditLayer::init(const LayerInfo& info) {
    wareHouseController->filterGroup = FilterHelper::FilterGroup::HeroEdit;
    bool maySell = LobbySceneController::GetInstance().isFeatureUnlocked("hero_sell") &&
                   heroSellController->component<HeroListMode>();
    hubTabs[Selling]->setTouchable(maySell);
    heroSellLock->setActive(!maySell);
    createTeams();
    for (std::size_t i = 0; i < hubTabs.size(); ++i)
        hubTabs[i]->changed.set([this, i] {
            // Only a tab that is now on shows its page; one that goes off does nothing.
            if (hubTabs[i]->value()) showTab(i);
        });
    // The index is kept within the tabs: with four of them, 9 becomes 3 and -1 becomes 0. The
    // lower bound comes before the cast, as a negative number would turn into a huge one and
    // choose the last tab.
    auto tab =
        std::min(static_cast<std::size_t>(std::max(0, valuesOf<HeroEditLayerInfo>(info).tabIdx)), hubTabs.size() - 1);
    hubTabs[tab]->set(true, false);
    showTab(tab);
}

void HeroEditLayer::onStart() {
    HeroRoster::watch(this, [this] { refresh(); });
    InfoController::GetInstance().watch<User>(this, [this](const User&) { refresh(); });
}

void HeroEditLayer::showTab(std::size_t tab) {
    teamPage->setActive(tab == Teams);
    warehousePage->setActive(tab == Heroes || tab == Selling);
    heroSellController->setActive(tab == Selling);
    heroDictionaryController->object().setActive(tab == Book);
    // The tab changes at once while the saving goes on beside it; if that fails, saveFirst turns
    // back to the teams.
    if (tab != Teams && HeroChanges::GetInstance().pending()) start(saveFirst());
    auto& heroes = *wareHouseController;
    // Selling sets up the shared list by itself, hence the early return. When it is over, the
    // heroes tab is switched on, and showTab then gives the list its usual marks, space and
    // handlers.
    if (tab == Selling)
        return heroSellController->component<HeroListMode>()->useHeroes(heroes, [self = Ref(this)] {
            if (self) self->hubTabs[Heroes]->set(true);
        });
    heroes.marksOf = nullptr;
    heroes.spaceBelow = 0;
    heroes.heroTapped.set([](const UserHeroPtr& hero) { ShowHeroDetail(hero); });
    heroes.OnComplete.clear();
    refresh();
    if (tab == Book) showHeroBook(*heroDictionaryController);
}

Routine HeroEditLayer::saveFirst() {
    if (!co_await HeroChanges::GetInstance().settle()) hubTabs[Teams]->set(true); // he may try once more
}

void HeroEditLayer::refresh() {
    auto roster = UserHeroList::current();
    heroAmountLabel->setText(fmt::format("{}/{}", roster->size(), User::current()->hero_limit));
    wareHouseController->update({roster->begin(), roster->end()});
    auto teams = UserHeroTeam::list();
    // Page and team share an index, and the loop ends at the first missing child. No pages are
    // added or removed here.
    for (int i = 0; auto* page = pager->uiGrid->GetChild(i); ++i)
        if (static_cast<std::size_t>(i) < teams.size()) page->component<UI_TeamEditNode>()->init(*teams[i]);
}

void HeroEditLayer::onAddClick() {
    ShopManager::GetInstance().buy(ShopUserItem::HeroLimit);
}
void HeroEditLayer::onHeroSellLockClick() {
    LobbySceneController::GetInstance().showFeatureLockedPopup("hero_sell");
}

// --- The teams

void HeroEditLayer::createTeams() {
    int number = 0, usual = 0;
    // The number is compared before it goes up, so a usual team in third place gives page 2. If
    // none matches, the first page is shown. Each page keeps its own place by value, as number
    // goes on counting.
    fillRows<UI_TeamEditNode>(*pager->uiGrid, "UI_TeamEditNode", UserHeroTeam::list(), [&](auto& page, auto& team) {
        if (team->team_id == User::current()->defaultHeroTeamId) usual = number;
        page.placeTapped.set([this, place = number++](auto jobRoll) { start(changeTeamMember(place, jobRoll)); });
    });
    pager->turned.set(
        [this] { teamLabel->setText(fmt::format("{} {}", localised("[[common_team]]"), pager->page() + 1)); });
    pager->show(usual);
}
