/*
 * Lists the lands as cards on tabbed shelves and leads from a tapped card to its stages, to a
 * world boss or to its unlocking. init picks a shelf from the caller's wishes, Show hands it to
 * choose, and choose sets the tabs and starts fill, which asks the server where needed and passes
 * the themes to show. The cards of a shelf exist once that routine, kept in _filling, has got
 * through show, so whatever looks for a card after a change awaits _filling first. A land that the
 * caller wants is opened by goOn when the screen is there.
 */
#include "game/features/missions/MainMissionLayerV2.h"

#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "engine/ui/FitScreen.h"
#include "game/core/Texts.h"
#include "game/features/missions/StageBonuses.h"
#include "game/features/missions/StageEntrance.h"
#include "game/features/missions/ThemeUnlock.h"
#include "game/heroes/HeroLimitPopupController.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/LocalSettingData.h"
#include "game/model/MissionRequests.h"
#include "game/model/UserItem.h"
#include "game/net/ServerConnection.h"
#include "game/ui/FXLManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/widgets/GridRows.h"

#include <fmt/format.h>

COMPONENT(MainMissionLayerV2)
LOBBY_SCREEN(MainMissionLayerV2, {.backKey = BackKey::Home,
                                  .whenBelow = WhenBelow::Refill,
                                  .background = BGTag::StageMap,
                                  .backButton = false})

namespace {
using enum MissionThemeType;

struct Shelf {
    int tab, subTab; // -1: the tab has only this one
    std::vector<MissionThemeType> kinds;
};
// Indices into shelves, so both must keep the same order. The shelves of tab 1 must also follow
// each other from timeLimit on, because onSubTabClick adds the sub-tab's number: 2 gives 1 + 2 =
// 3, materials.
enum { story, timeLimit, tower, materials, urgent, locked, bosses };
const Shelf shelves[] = {{0, -1, {Normal}},   {1, 0, {TimeLimit, Newbie, Junior}},
                         {1, 1, {Tower}},     {1, 2, {Weekly}},
                         {1, 3, {Special}},   {1, 0, {TimeLimit_Locked, Special_Locked}}, // only links lead there
                         {2, -1, {WorldBoss}}};

// A kind that stands on no shelf falls back to timeLimit.
int shelfOf(MissionThemeType kind) {
    auto has = [kind](const Shelf& shelf) { return std::ranges::count(shelf.kinds, kind) > 0; };
    auto found = std::ranges::find_if(shelves, has);
    return found == std::end(shelves) ? timeLimit : static_cast<int>(found - shelves);
}

int firstTower() { // -1: none
    auto towers = Themes::ofKinds(shelves[tower].kinds);
    return towers.empty() ? -1 : towers.front()->theme_id;
}
} // namespace

void MainMissionLayerV2::init(const LayerInfo& info) {
    _wanted = valuesOf<MainMissionLayerV2Info>(info);
    _shelf = shelfOf(_wanted.missionThemeType);
    // The locked shelf serves links to one certain land; without a theme to open, its neighbour on
    // the same sub-tab is shown instead.
    if (_shelf == locked && _wanted.themeId == -1) _shelf = timeLimit;
}

void MainMissionLayerV2::Show() {
    auto& hub = LobbySceneController::GetInstance();
    bool events = hub.isFeatureUnlocked("event_mission"), towers = hub.isFeatureUnlocked("tower_mission");
    eventLockSprite->setActive(!events);
    // Without events all of tab 1 is out of reach, towers and materials included, so a link to it
    // ends at the stories.
    if (!events && shelves[_shelf].tab == 1) _shelf = story;
    towerLockSprite->setActive(!towers);
    subTabs[3]->object().setActive(std::ranges::any_of(LocalSettingData::current()->themeList,
                                                       [](auto& theme) { return theme->missionThemeType == Special; }));
    // Comes before LobbyScreen::Show, so that _filling already belongs to this visit when
    // showing() awaits it.
    choose(_shelf);
    LobbyScreen::Show();
    if (!SoundZManager::GetInstance().checkIfBGMIsPlaying("#bgm_2")) SoundZManager::PlayBGM("#bgm_2");
}

// If the wanted land can be entered at once, _passing leaves out the entrance of the list, and
// hiding() uses up the same flag to leave out its exit. The decision needs the card, hence the
// wait. World bosses ask for no free place for heroes, so a full collection doesn't matter to
// them.
Routine MainMissionLayerV2::showing() {
    int theme_id = wantedTheme();
    if (theme_id != -1) co_await _filling;
    auto* card = cardOf(theme_id);
    _passing = card && card->access().isOpen() && (_shelf == bosses || !HeroLimitPopupController::isFull());
    if (!_passing) co_await LobbyScreen::showing();
}

void MainMissionLayerV2::OnShowDone() {
    LobbyScreen::OnShowDone();
    start(goOn(), "go on");
}

// A closed tab says why; the list stays.
bool MainMissionLayerV2::isClosed(std::string_view feature) {
    auto& hub = LobbySceneController::GetInstance();
    if (hub.isFeatureUnlocked(feature)) return false;
    hub.showFeatureLockedPopup(feature);
    // Choosing the old shelf again sets the toggles back to it; this also refills the list.
    choose(_shelf);
    return true;
}

void MainMissionLayerV2::onTabClick(int tab) {
    if (tab == 1 && isClosed("event_mission")) return;
    choose(tab == 0 ? story : tab == 1 ? timeLimit : bosses);
    // Must follow choose, which stops whatever is in _asking.
    _asking = start(askForRoom(), "ask for room");
}

void MainMissionLayerV2::onSubTabClick(int subTab) {
    if (timeLimit + subTab == tower && isClosed("tower_mission")) return;
    choose(timeLimit + subTab);
    _asking = start(askForRoom(), "ask for room");
}

// Whenever stories or events are there. The first tower then opens by itself.
Routine MainMissionLayerV2::askForRoom() {
    co_await _filling;
    if (_shelf != bosses && !co_await StageEntrance::makeRoomForHeroes()) co_return;
    if (_shelf != tower) co_return;
    if (auto* card = cardOf(firstTower())) enter(*card);
}

// The tabs and the list follow the shelf.
void MainMissionLayerV2::choose(int shelf) {
    _shelf = shelf;
    tabs[shelves[shelf].tab]->set(true, false);
    int subTab = shelves[shelf].subTab;
    subTabContainer->setActive(subTab >= 0);
    if (subTab >= 0) subTabs[subTab]->set(true, false);
    // A question begun on the shelf just left must not go on to open a land on the new one.
    _asking.stop();
    keyContainer->setActive(shelf == locked);
    feedBtn->setActive(shelf == tower || shelf == materials);
    infoContainer->setActive(shelf == bosses);
    if (shelf == locked) showKeys();
    constexpr float subTabsHeight = 88, keysHeight = 102;
    float height = 1300 + 2 * FitScreen::spare(world()); // of the list
    float above = subTab >= 0 ? subTabsHeight : 0, below = shelf == locked ? keysHeight : 0;
    // The area loses height at the top for the sub-tabs and at the bottom for the keys, and its
    // centre moves by half the difference. With nothing to spare, a sub-tab shelf gets 1300 - 88 =
    // 1212 around -44; the locked one gets 1300 - 88 - 102 = 1110 around 7.
    scrollView->panel().setClipArea({0, (below - above) / 2}, {1000, height - above - below});
    // An older fill may still be waiting for the server and would later put its cards over those
    // of the new shelf.
    _filling.stop();
    _filling = start(fill(), "fill");
}

Routine MainMissionLayerV2::fill() {
    auto& connection = ServerConnection::GetInstance();
    auto themes = Themes::ofKinds(shelves[_shelf].kinds);
    if (_shelf == timeLimit) {
        std::vector<int> newcomers;
        for (auto& theme : themes)
            if (theme->missionThemeType != TimeLimit && Theme::isMissionThemeValid(*theme))
                newcomers.push_back(theme->theme_id);
        // Asked before show, which decides by ThemeAccess what is listed and what counts as open.
        if (!newcomers.empty()) co_await connection.ask(ActionGetUserThemeList(newcomers), IfRefused::AskAgain);
    }
    if (_shelf == bosses) {
        auto reply = co_await connection.ask(ActionWorldBossList(), IfRefused::AskAgain);
        // Without a reply no boss is known, so the filter below empties the list and emptyLabel
        // appears.
        _bosses = reply ? *reply : std::vector<::WorldBoss>();
        std::erase_if(themes, [this](auto& theme) {
            return std::ranges::find(_bosses, theme->theme_id, &::WorldBoss::theme_id) == _bosses.end();
        });
    }
    show(themes);
    // The cards are on view by now, but _filling runs until this is done, so those who await it
    // wait for the bonuses too.
    co_await StageBonuses::learn(); // the lists of stages show them
}

void MainMissionLayerV2::show(const std::vector<ThemePtr>& themes) {
    std::vector<std::pair<ThemePtr, bool>> listed; // and whether it is open
    for (auto& theme : themes) {
        ThemeAccess access(*theme);
        bool weekly = theme->missionThemeType == Weekly; // comes back soon
        if (access.state != ThemeAccess::State::Closed || weekly) listed.emplace_back(theme, access.isOpen());
    }
    // Open lands go first, and both halves keep their order: open A, shut B, open C becomes A, C,
    // B. Stories stay in their own sequence.
    if (_shelf != story) std::ranges::stable_partition(listed, [](auto& entry) { return entry.second; });
    constexpr float gap = 16;
    float room = scrollView->panel().clipArea().size().y;
    // Tall cards are used if the whole list then fits without scrolling. The room is the clip area
    // that choose has set before starting fill.
    bool tall = static_cast<float>(listed.size()) * (UI_ThemeNodeV2::tallHeight + gap) <= room;
    bGrid->cellHeight = (tall ? UI_ThemeNodeV2::tallHeight : UI_ThemeNodeV2::height) + gap;
    fillRows<UI_ThemeNodeV2>(*bGrid, "UI_ThemeNodeV2", listed, [&](auto& card, auto& entry) {
        if (tall) card.makeTall();
        card.show(entry.first);
        card.button().clicks.add(this, [this, card = Ref(&card)] { enter(*card); });
    });
    emptyLabel->setActive(listed.empty());
    scrollView->toStart();
}

// Searches the cards now in the grid, so look a card up anew after a refill. Null if the theme
// isn't listed, which is common for filtered lands.
UI_ThemeNodeV2* MainMissionLayerV2::cardOf(int theme_id) const {
    for (auto* card : bGrid->object().componentsBelow<UI_ThemeNodeV2>())
        if (card->theme()->theme_id == theme_id) return card;
    return nullptr;
}

// After a mission the land of the next stage is wanted, so finishing a land's last stage leads on
// to the next land. If the played map or a next stage isn't found, the caller's theme counts; for
// Tower without a theme it is the first tower.
int MainMissionLayerV2::wantedTheme() const { // -1: none
    auto played = _wanted.gameEnd ? LocalSettingData::current()->mapList.find(_wanted.mapID) : nullptr;
    auto next =
        played ? MissionRoad::TryGetNextMap(_wanted.missionThemeType, played->theme_id, played->map_id) : nullptr;
    if (next) return next->theme_id;
    return _wanted.themeId == -1 && _wanted.missionThemeType == Tower ? firstTower() : _wanted.themeId;
}

// What follows once the screen is there
Routine MainMissionLayerV2::goOn() {
    co_await _filling;
    if (_shelf != bosses && !co_await StageEntrance::makeRoomForHeroes()) co_return;
    int theme_id = wantedTheme();
    // Cleared once read, so that a later OnShowDone doesn't open the same land again.
    _wanted = {};
    if (theme_id == -1) co_return;
    // Until the layers are idle the screen may go or the list may be refilled, so both are checked
    // then. Testing isOpen keeps a locked land from starting its unlocking unasked.
    LayerController::GetInstance().whenIdle([self = Ref(this), theme_id] {
        auto* card = self ? self->cardOf(theme_id) : nullptr;
        if (card && card->access().isOpen()) self->enter(*card);
    });
}

void MainMissionLayerV2::enter(UI_ThemeNodeV2& card) {
    auto& hub = LobbySceneController::GetInstance();
    int theme_id = card.theme()->theme_id;
    if (card.access().state == ThemeAccess::State::Locked) {
        start(unlock(card.theme()), "unlock");
    } else if (card.theme()->missionThemeType == MissionThemeType::WorldBoss) {
        auto boss = std::ranges::find(_bosses, theme_id, &::WorldBoss::theme_id);
        auto stages = Themes::stages(theme_id);
        // The next layer needs the boss's own id as well as a stage; if either is missing, the tap
        // does nothing.
        if (boss != _bosses.end() && !stages.empty())
            hub.push("WorldBossMissionLayer",
                     {{"map_id", stages.front()->map_id}, {"world_boss_id", boss->world_boss_id}});
    } else {
        hub.push("StageLayer", {{"theme_id", theme_id}});
    }
}

// Takes the theme and not its card, because choose refills the list and the effect belongs on the
// card found afterwards.
Routine MainMissionLayerV2::unlock(ThemePtr theme) {
    if (!co_await unlockTheme(theme)) co_return;
    // Held until the routine ends, so no tap gets in during the refill and the 1.5 seconds of the
    // effect.
    InputLock step;
    choose(_shelf);
    co_await _filling;
    if (auto* card = cardOf(theme->theme_id))
        FXLManager::playGFX(ThemeKey::of(*theme).item_id == ThemeKey::gold ? "GFX0223" : "GFX0222", &card->object());
    co_await seconds(1.5);
}

void MainMissionLayerV2::showInfoPopup() {
    GeneralPopupController::Tell("[[common_world_boss_info]]", "[[common_world_boss_title]]");
}

void MainMissionLayerV2::showKeys() {
    goldKeyValueLabel->setText(std::to_string(ThemeKey::owned(ThemeKey::gold)));
    silverKeyValueLabel->setText(std::to_string(ThemeKey::owned(ThemeKey::silver)));
}
