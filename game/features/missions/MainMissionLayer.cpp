/*
 * Runs the map of islands in two states: far, where they lie at their own places, and near, where
 * they stand in a row with the stages of the chosen one on show. _near is the state that is
 * wanted, and _nearness, from 0 to 1, is how far the flight there has come. arrange turns
 * _nearness into positions, and rest sets what can be seen and touched once the flight is over.
 * reload rebuilds the islands and then uses both. From near, setupUI fills in the texts and starts
 * showStages.
 */
#include "game/features/missions/MainMissionLayer.h"

#include "engine/anim/Tween.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/MissionDetailPopupController.h"
#include "game/features/missions/StageEntrance.h"
#include "game/features/missions/UI_Route.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/launch/ContentUpdate.h"
#include "game/launch/Launch.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/ThemeHelper.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/LayerController.h"
#include "game/ui/PoolHelper.h"

#include <cmath>

COMPONENT(MainMissionLayer)
LOBBY_SCREEN(MainMissionLayer,
             {.backKey = BackKey::Nothing, .background = BGTag::StageMap, .backButton = false, .music = "#bgm_2"})

namespace {
using enum MissionThemeType;
// About 2.7, so two neighbours in the row are 600 / 0.37, about 1622, apart on the screen.
constexpr float closeUp = 1 / 0.37f;       // how much larger a land is from near
constexpr float rowStep = 600;             // from near they stand side by side
constexpr glm::vec2 nearPlace{0, -162};    // of the one in the middle
constexpr float nextThreshold = 0.33f;     // the share of the screen that a swipe to the next one covers
constexpr glm::vec2 farSize(0.8f), one(1); // of an island

LobbySceneController& hub() {
    return LobbySceneController::GetInstance();
}
} // namespace

void MainMissionLayer::onCreated() {
    LobbyScreen::onCreated();
    // The stages vanish as soon as a drag starts from near; onDragEnd leads to setupUI, which
    // brings them back, even if the same island stays chosen.
    scrollView->dragStarts.add(this, [this] {
        if (_near) removeMapNodes();
    });
}

void MainMissionLayer::init(const LayerInfo& info) {
    // Kept until goOn uses it up, once the screen is visible and the islands exist.
    _wanted = valuesOf<MainMissionLayerInfo>(info);
    _near = false; // whatever land he looked at before
    if (_wanted.gameEnd) StageBonuses::forget();
    missionThemeButton->SwitchMission(_wanted.displayThemeType);
}

void MainMissionLayer::Show() {
    LobbyScreen::Show();
    // Hide has switched the button off, so a screen that comes back from near has to switch it on
    // again.
    if (_near)
        hub().bars().setTopBarBackBtnEnabled(true, [self = Ref(this)] {
            if (self) self->onTopBarBackBtnClick();
        });
}

// The screen is built once, when everything that it shows is there.
Routine MainMissionLayer::showing() {
    selectMapBodyPanel->object().setActive(_near);
    bool complete = co_await fetch();
    reload();
    BackGroundZManager::GetInstance().setObserverForScrollingBg(*scrollView);
    // Going home waits until the controller is idle, because this screen is still in the middle of
    // being shown.
    if (!complete) LayerController::GetInstance().whenIdle([] { hub().home(); });
    co_await LobbyScreen::showing();
}

Returning<bool> MainMissionLayer::fetch() {
    auto& connection = ServerConnection::GetInstance();
    auto* files = world().serviceOrNone<KeyValueFiles>();
    // From level 2 on, one missing file is enough to count as lost. At level 1 both may be missing
    // and the server isn't asked.
    bool lost = files && User::current()->level >= 2 &&
                (!files->read(FileType::MapExploration) || !files->read(FileType::MapCompletion));
    if (lost && !_near) {
        logError("what the player has explored is not on the device");
        auto reply = co_await connection.ask(ActionGetInfo({{"mp", List()}, {"tp", List()}}));
        if (!reply) {
            restartGame();
            // The game restarts anyway; true keeps showing from sending the player home as well.
            co_return true;
        }
        if (auto* sections = reply->if_contains("i"); sections && sections->is_object())
            ResponseParserHelper::handleLoginUserData(sections->get_object(), LocalSettingData::current());
    }
    co_await StageBonuses::learn();
    co_return StageBonuses::known();
}

void MainMissionLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    start(goOn(), "go on");
}

// What follows once the player sees the screen
Routine MainMissionLayer::goOn() {
    // When this ends the routine, _wanted is left untouched, so a later OnShowDone can still
    // follow it.
    if (!co_await StageEntrance::makeRoomForHeroes(leavesWhenFull())) co_return;
    auto feature = otherGroupsFeature();
    if (missionThemeButton->object().activeSelf() && hub().willPlayUnlockFeatureGFX(feature)) {
        co_await hub().playUnlockFeatureGFX(std::string(feature), &missionThemeButton->object(), [self = Ref(this)] {
            if (self) self->missionThemeButton->setUserLevelLock(true, {});
        });
        co_return;
    }
    // Taken out before use, so that the next time the screen is shown it doesn't fly there again.
    auto wanted = std::exchange(_wanted, {});
    if (wanted.displayThemeID == -1) co_return;
    auto next = MissionRoad::TryGetNextMap(Normal, wanted.displayThemeID, wanted.mapID);
    // The next map may belong to another theme. If that one has no island here, the theme that was
    // asked for is tried instead.
    auto* island = islandOf(next ? next->theme_id : wanted.displayThemeID);
    if (!island) island = islandOf(wanted.displayThemeID);
    if (island && island->access().isOpen()) open(*island);
}

void MainMissionLayer::Hide() {
    scrollView->stopMoving();
    hub().bars().setTopBarBackBtnEnabled(false);
    LobbyScreen::Hide();
}

void MainMissionLayer::onBackKey() {
    if (_near)
        onTopBarBackBtnClick();
    else
        LobbyScreen::onBackKey();
}

// --- The islands

UI_ThemeNode* MainMissionLayer::selectedTheme() const {
    // An index past the end means that nothing is chosen, which is also the case with an empty
    // list.
    return _selected < themeNodeList.size() ? themeNodeList[_selected].get() : nullptr;
}

void MainMissionLayer::select(const UI_ThemeNode& island) {
    auto isIt = [&](auto& node) { return node == &island; };
    // An island that isn't in the list gives the index one past the end, which selectedTheme
    // answers with null.
    _selected = static_cast<std::size_t>(std::ranges::find_if(themeNodeList, isIt) - themeNodeList.begin());
}

UI_ThemeNode* MainMissionLayer::islandOf(int theme_id) const {
    auto found = std::ranges::find_if(themeNodeList, [=](auto& node) { return node->theme()->theme_id == theme_id; });
    return found == themeNodeList.end() ? nullptr : found->get();
}

std::vector<ThemePtr> MainMissionLayer::themesOf(MissionThemeType type) const {
    if (type == Normal) return Themes::ofKinds(std::array{Normal});
    std::vector<ThemePtr> themes;
    auto special = InfoController::GetInstance().getInstanceInfo<SpecialMission>();
    // It goes in front, so it also gets the first of the special places.
    if (auto today = special ? special->GetTheme(0) : nullptr) themes.push_back(today);
    for (auto& theme : LocalSettingData::current()->themeList)
        if (theme->missionThemeType == Weekly || theme->missionThemeType == TimeLimit) themes.push_back(theme);
    return themes;
}

void MainMissionLayer::LoadThemeNodesByMissionType(MissionThemeType type) {
    PoolHelper::DespawnChildren(PoolType::UI, *themeNodeContainer);
    themeNodeList.clear();
    _selected = 0;
    auto& places = LocalSettingData::current()->specialThemePositionList;
    for (auto& theme : themesOf(type)) {
        // A theme that is no longer valid still gets its island while the player has it open.
        if (!Theme::isMissionThemeValid(*theme) && !ThemeAccess(*theme).isOpen()) continue;
        auto& island = PoolHelper::Spawn<UI_ThemeNode>(PoolType::UI, "UI_ThemeNode", themeNodeContainer);
        island.init(theme, _near); // who comes back finds it as it was
        // The places are counted by the islands made so far, so a skipped theme leaves no gap.
        // When the places run out, an island keeps the position it already has.
        if (type != Normal && themeNodeList.size() < places.size())
            island.defaultPosition = places[themeNodeList.size()];
        island.button().clicks.set([this, &island] { onThemeNodeBtnClick(island); });
        island.timeOver.set([this, place = island.defaultPosition, &island] {
            island.defaultPosition = place;
            if (_nearness == (_near ? 1 : 0)) rest(); // what flies comes to rest by itself
        });
        themeNodeList.emplace_back(&island);
    }
    // The first open island explored to less than 100 is where the player goes on; only the normal
    // group shows that mark.
    auto unfinished = std::ranges::find_if(themeNodeList, [](auto& island) {
        return island->access().isOpen() &&
               ThemeHelper::calculateThemeExploration(Themes::stages(island->theme()->theme_id)) < 100;
    });
    if (type == Normal && unfinished != themeNodeList.end()) (*unfinished)->setHere(true);
    connectIslands();
    showSpecialMissionLock();
}

void MainMissionLayer::connectIslands() {
    PoolHelper::DespawnChildren(PoolType::UI, *routeContainer);
    // Neighbours in the list are joined, so three normal islands get two routes, and one alone
    // gets none.
    for (std::size_t i = 0; i + 1 < themeNodeList.size(); ++i) {
        if (themeNodeList[i]->theme()->missionThemeType != Normal) continue;
        PoolHelper::Spawn<UI_Route>(PoolType::UI, "UI_Route", routeContainer)
            .connect(themeNodeList[i]->defaultPosition, themeNodeList[i + 1]->defaultPosition,
                     {.dot = "IslandDot", .spacing = 52, .mayMirror = false});
    }
}

void MainMissionLayer::showSpecialMissionLock() {
    auto feature = otherGroupsFeature();
    // While the unlocking effect is still to be played the button looks locked, so that goOn can
    // open it together with the effect.
    bool open = hub().isFeatureUnlocked(feature) && !hub().willPlayUnlockFeatureGFX(feature);
    missionThemeButton->setUserLevelLock(open, hub().getMapNameToUnlockFeature(feature));
}

void MainMissionLayer::onMissionThemeClick() {
    if (_near) return;
    if (missionThemeButton->isLocked()) return hub().showFeatureLockedPopup(otherGroupsFeature());
    missionThemeButton->OnMissionThemeClick();
    // The islands are chosen by the type the button holds, so the reload has to come after the
    // click has been passed to it.
    reload();
}

void MainMissionLayer::reload() {
    // The id is noted before loading, which empties the list; an index alone could point to
    // another island afterwards.
    int selected = selectedTheme() ? selectedTheme()->theme()->theme_id : -1;
    LoadThemeNodesByMissionType(missionThemeButton->MissionType());
    auto* island = islandOf(selected);
    if (island) select(*island);
    // The near view survives a reload only if the chosen island is still there and still has time;
    // otherwise the screen falls back to far.
    _near = _near && island && !island->access().isOutOfTime(); // its time may have ended meanwhile
    if (!_near) hub().bars().setTopBarBackBtnEnabled(false);
    // Set at once, without a flight, so that arrange and rest find a finished state.
    _nearness = _near ? 1 : 0;
    arrange();
    rest();
}

// --- Near and far

void MainMissionLayer::onThemeNodeBtnClick(UI_ThemeNode& island) {
    if (island.access().isOpen()) open(island);
}

void MainMissionLayer::open(UI_ThemeNode& island) {
    if (_near) return;
    select(island);
    // Remembers how far the map was scrolled; arrange takes it as the far end of the flight.
    _sky = scrollView->object().position().x;
    UserDefaultZManager::GetInstance().Save(true, std::to_string(island.theme()->theme_id), FileType::ThemeExploration);
    hub().bars().setTopBarBackBtnEnabled(true, [self = Ref(this)] {
        if (self) self->onTopBarBackBtnClick();
    });
    start(fly(true), "fly");
}

void MainMissionLayer::onTopBarBackBtnClick() {
    // Until the flight there has ended _nearness is below 1, and the button does nothing.
    if (!_near || _nearness < 1) return;
    hub().bars().setTopBarBackBtnEnabled(false);
    removeMapNodes();
    // The player may have moved on to another island, so the far view is scrolled to the one
    // chosen now. An island at x 900 gives -900 and ends up in the middle; one at -200 gives 0,
    // since the map isn't scrolled past its start.
    if (auto* island = selectedTheme()) _sky = std::min(0.0f, -island->defaultPosition.x);
    start(fly(false), "fly");
}

Routine MainMissionLayer::fly(bool near) {
    InputLock step;
    _near = near;
    scrollView->stopMoving();
    selectMapBodyPanel->object().setActive(near);
    // The panel stays invisible during the flight; on the way in, setupUI fades it in after rest.
    selectMapBodyPanel->setAlpha(0);
    for (auto& island : themeNodeList) {
        // The islands fly with this set in both directions; rest gives them the true value at the
        // end.
        island->setNear(true);
        island->drawFor(near); // the change is lost in the flight
    }
    // It starts from the present value and not from a fixed end, and every change moves the whole
    // picture through arrange.
    co_await change<float>([this] { return _nearness; },
                           [this](float nearness) {
                               _nearness = nearness;
                               arrange();
                           },
                           near ? 1.0f : 0.0f, duration)
        .ease(Ease::InOutCubic)
        .target(object());
    rest();
}

void MainMissionLayer::arrange() {
    // A power makes the zoom grow by equal factors and not by equal amounts: 1 from far, about
    // 1.64 half way and about 2.7 from near.
    float zoom = std::pow(closeUp, _nearness);
    for (std::size_t i = 0; i < themeNodeList.size(); ++i) {
        auto& island = *themeNodeList[i];
        glm::vec2 inRow(rowStep * static_cast<float>(i), 0);
        island.object().setPosition(glm::vec3(glm::mix(island.defaultPosition, inRow, _nearness), 0));
        island.object().setScale(glm::vec3(glm::mix(farSize, one, _nearness), 1));
    }
    themeNodeContainer->setScale(zoom);
    // The routes join the far places, so they would be wrong as soon as the islands start to move
    // into the row.
    routeContainer->setActive(_nearness == 0);
    auto* selected = selectedTheme();
    if (!selected) return;
    // The chosen island goes straight to its place on the screen; everything else follows it.
    glm::vec2 from = selected->defaultPosition + glm::vec2(_sky, 0);
    // The island's position times the zoom is taken away from the place it should have, which
    // leaves the place of the container. From far this is just _sky. From near, the second island
    // stands at 600 in the row, which gives about -1622, the same place that centreOn springs to.
    glm::vec2 corner = glm::mix(from, nearPlace, _nearness) - glm::vec2(selected->object().position()) * zoom;
    themeNodeContainer->setPosition({0, corner.y, 0});
    // The sideways part goes to the scroll view, where dragging goes on from it; the height goes
    // to the container.
    scrollView->moveBy({corner.x - scrollView->object().position().x, 0});
}

void MainMissionLayer::rest() {
    for (auto& island : themeNodeList) {
        island->setNear(_near);
        island->drawFor(_near);
        auto state = island->access().state;
        // A locked island can be tapped from near and far, so that a subclass can offer to unlock
        // it. An open one reacts only from far, since from near it is already open.
        island->button().setTouchable(state == ThemeAccess::State::Locked ||
                                      (!_near && state == ThemeAccess::State::Open));
    }
    ribbon->setActive(!_near);
    missionThemeButton->object().setActive(!_near);
    selectMapBodyPanel->object().setActive(_near);
    scrollView->restrictsToPanel = !_near;
    // From near, the end of a drag is settled by onDragEnd, which picks an island, in place of the
    // limits of the panel.
    scrollView->centring = _near ? std::function<void()>([this] { onDragEnd(); }) : nullptr;
    scrollView->measure();
    onNearChanged(_near);
    if (_near)
        setupUI();
    else
        scrollView->restrict(false);
}

void MainMissionLayer::onDragEnd() {
    float home = -rowStep * closeUp * static_cast<float>(_selected);
    // The distance from the chosen island's own place, as a share of the screen. On a screen 1000
    // wide, 400 to the left gives -0.4 and goes on to the next island, while 200 gives -0.2 and
    // springs back. A swipe moves on by one island at most, however long it is.
    float share = (scrollView->object().position().x - home) / canvasSize.x;
    std::size_t next = _selected;
    if (share >= nextThreshold && _selected > 0) --next;
    if (share <= -nextThreshold && _selected + 1 < themeNodeList.size()) ++next;
    centreOn(next);
}

void MainMissionLayer::step(int way) {
    if (!_near || _nearness < 1 || themeNodeList.empty()) return;
    removeMapNodes();
    // Counted in int, so that a step back from the first island gives -1 and is clamped to 0; an
    // unsigned index would wrap round to a huge number.
    centreOn(static_cast<std::size_t>(
        std::clamp(static_cast<int>(_selected) + way, 0, static_cast<int>(themeNodeList.size()) - 1)));
}

void MainMissionLayer::centreOn(std::size_t index) {
    // Changed before the movement, so a second step during the spring already counts from the new
    // island.
    _selected = index;
    // This has to agree with what arrange works out for the same index, or the islands would jump
    // when the spring ends.
    float place = -rowStep * closeUp * static_cast<float>(index);
    scrollView->springTo({place, scrollView->object().position().y, 0}, 20, [this] {
        arrange();
        setupUI();
    });
}

// --- The stages of the near island

void MainMissionLayer::removeMapNodes() {
    // The routine has to stop before its nodes go back to the pool, or it would go on moving them
    // and adding routes.
    stopRoutine("stages");
    PoolHelper::DespawnChildren(PoolType::UI, *mapScrollView);
    fadeTo(*selectMapBodyPanel, 0, 0.05f);
}

void MainMissionLayer::setupUI() {
    auto* island = selectedTheme();
    if (!island) return;
    const Theme& theme = *island->theme();
    UserDefaultZManager::GetInstance().Save(theme.theme_id, "Last_Theme_Seen", FileType::UserDefault);
    themeNameLabel->setText(localised(theme.name));
    // The banner is hidden both without a key and when its picture can't be set.
    bannerPart->setActive(!theme.bannerAssetKey.empty() &&
                          UIAtlasManager::SetSprite(theme.bannerAssetKey, *bannerTexture));
    showBonus(theme.theme_id, *themeStatus, *themeStatusLabel);
    reasonLabel->setText(island->whyClosed());
    reasonPlate->setActive(!island->whyClosed().empty());
    scrollLeftBtn->setActive(_selected > 0);
    scrollRightBtn->setActive(_selected + 1 < themeNodeList.size());
    // This also runs without removeMapNodes before it, for instance after the popup, so it clears
    // the old stages itself.
    stopRoutine("stages");
    PoolHelper::DespawnChildren(PoolType::UI, *mapScrollView);
    fadeTo(*selectMapBodyPanel, 1, 0.05f);
    // A closed island gets no stages, only the reason why it is closed.
    if (island->access().isOpen()) start(showStages(), "stages");
}

// They appear one after the other, each with the ways that lead on from it.
Routine MainMissionLayer::showStages() {
    auto maps = Themes::stages(selectedTheme()->theme()->theme_id);
    auto placeOf = [](const MapData& map) { return glm::vec2(map.x, map.y); };
    auto& files = UserDefaultZManager::GetInstance();
    bool here = false; // the first one that isn't finished is where the story goes on
    std::vector<Ref<UI_MapNode>> nodes;
    for (auto& map : maps) {
        // All nodes are made first, still invisible, and shown in the second loop, which takes
        // their final positions from them.
        auto& node = PoolHelper::Spawn<UI_MapNode>(PoolType::UI, "UI_MapNode", mapScrollView);
        node.init(map, StageBonuses::of(map->map_id));
        node.object().setPosition(glm::vec3(placeOf(*map), 0));
        node.object().component<Panel>()->setAlpha(0);
        bool finished = files.Load<bool>(std::to_string(map->map_id), FileType::MapCompletion);
        // The exchange runs only for a stage that is neither finished nor disabled, and gives
        // false just the first time. With two finished stages and two open ones after them, the
        // third alone gets the mark; a disabled stage doesn't use it up.
        node.setHere(!finished && !node.mapDisable() && !std::exchange(here, here || !finished));
        node.button().clicks.set([this, map] {
            // The stage itself opens its details only if pays agrees; the bonus button below opens
            // them without asking.
            if (StageEntrance::pays(*map, StageEntrance::Refill::Here)) start(showMissionDetailPopup(map), "detail");
        });
        node.missionBonusButton->clicks.set([this, map] { start(showMissionDetailPopup(map), "detail"); });
        nodes.emplace_back(&node);
    }
    for (std::size_t i = 0; i < maps.size(); ++i) {
        auto connect = [&](const MapData& other) {
            PoolHelper::Spawn<UI_Route>(PoolType::UI, "UI_Route", mapScrollView)
                .connect(placeOf(*maps[i]), placeOf(other), {});
        };
        glm::vec3 place = nodes[i]->object().position();
        // Each stage starts 20 lower and rises to its place while it fades in.
        nodes[i]->object().setPosition(place - glm::vec3(0, 20, 0));
        moveTo(nodes[i]->object(), place, 0.1f);
        fadeTo(*nodes[i]->object().component<Panel>(), 1, 0.1f);
        // Half the length of the fade, so the next stage starts while this one is still appearing;
        // ten stages take about half a second.
        co_await seconds(0.05);
        // Without a path of its own a stage leads to the next one in the list, and the last leads
        // nowhere. With a path it leads to each stage named there, and ids that aren't among these
        // stages are skipped.
        if (maps[i]->path.empty()) {
            if (i + 1 < maps.size()) connect(*maps[i + 1]);
            continue;
        }
        for (int id : maps[i]->pathList)
            if (auto other = std::ranges::find(maps, id, &MapData::map_id); other != maps.end()) connect(**other);
    }
}

// A gift may have been taken there, so the stages are built anew.
Routine MainMissionLayer::showMissionDetailPopup(MapDataPtr map) {
    co_await MissionDetailPopupController::open(*map, StageEntrance::Refill::Here).answer();
    // The island's time may have run out behind the popup, and then the screen is far and has no
    // stages to build.
    if (_near) setupUI();
}
