/*
 * Shows a land's stages as a scrolling list and leads from a row to the stage's entry or its
 * details. init() only keeps the wanted ids; Show() fills the head and starts fill(), which
 * fetches a tower's progress, spawns the rows, scrolls to the next stage and starts closeInTime().
 * That one waits for the land's end and starts fill() again.
 */
#include "game/features/missions/StageLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/MissionDetailPopupController.h"
#include "game/features/missions/StageBonuses.h"
#include "game/features/missions/StageEntrance.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/ThemeAccess.h"
#include "game/net/ServerConnection.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/LayerController.h"
#include "game/ui/PoolHelper.h"

#include <fmt/format.h>

COMPONENT(StageLayer)
LOBBY_SCREEN(StageLayer, {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap})

void StageLayer::onCreated() {
    LobbyScreen::onCreated();
    infoBg->presses.add(this, [this](bool pressed) { bubbleContainer->setActive(pressed); });
}

void StageLayer::init(const LayerInfo& info) {
    auto wanted = valuesOf<StageLayerInfo>(info);
    _theme = Themes::find(wanted.theme_id);
    _preSelectedMapId = wanted.preSelectedMapId;
}

void StageLayer::Show() {
    if (_theme) {
        showHead();
        start(fill(), "fill");
    }
    LobbyScreen::Show();
}

void StageLayer::showHead() {
    bool tower = _theme->missionThemeType == MissionThemeType::Tower;
    stageNameLabel->setText(localised(_theme->name));
    descLabel->setText(localised(tower ? "[[common_tower_desc]]" : _theme->short_name));
    infoContainer->setActive(tower);
    timeContainer->object().setActive(false);
    // The fallback serves both an empty key and a picture that can't be set; land 7 then takes
    // "theme_7-banner-strip".
    bool own = !_theme->bannerAssetKey.empty() && UIAtlasManager::SetSprite(_theme->bannerAssetKey, *bannerTexture);
    if (!own) bannerTexture->setSprite("banners", fmt::format("theme_{}-banner-strip", _theme->theme_id));
    feedBtn->setActive(tower || _theme->missionThemeType == MissionThemeType::Weekly);
}

Routine StageLayer::fill() {
    // Has to come first: addRow() reads _progress and closeInTime() reads _weekEnd.
    if (_theme->missionThemeType == MissionThemeType::Tower) co_await fetchTowerProgress();
    PoolHelper::DespawnChildren(PoolType::UI, bGrid->object());
    auto maps = Themes::stages(_theme->theme_id);
    auto& files = UserDefaultZManager::GetInstance();
    // The stages are sorted by map_id, so this is the lowest one without a saved completion. When
    // all are finished, _next is 0.
    auto next = std::ranges::find_if(
        maps, [&](auto& map) { return !files.Load<bool>(std::to_string(map->map_id), FileType::MapCompletion); });
    _next = next == maps.end() ? 0 : (*next)->map_id;

    constexpr std::size_t atOnce = 8; // more than fit the screen; the rest of a long list follows frame by frame
    for (std::size_t i = 0; i < maps.size(); ++i) {
        addRow(maps[i]);
        // With 20 stages the grid is laid out after indexes 7, 15 and 19, and a frame passes after
        // the first two.
        if (i % atOnce != atOnce - 1 && i + 1 != maps.size()) continue;
        bGrid->Reposition();
        if (i + 1 != maps.size()) co_await nextFrame();
    }
    scrollView->measure();
    constexpr glm::vec2 rowSize(980, 240);
    if (auto* next = rowOf(_next)) scrollView->reveal(next->object(), rowSize, true);
    // fill() can run more than once, so the former wait ends before a new one starts; otherwise
    // two of them could refill the list.
    _closing.stop();
    _closing = start(closeInTime(), "time");
    if (!StageBonuses::known()) { // he was quicker than the answer
        co_await StageBonuses::learn();
        for (auto* row : bGrid->object().componentsBelow<UI_StageNode>()) row->showStars();
    }
    // The id is taken out before the wait, so a later fill() doesn't open the same details again.
    if (int wanted = std::exchange(_preSelectedMapId, -1); wanted > 0)
        if (auto* row = rowOf(wanted)) {
            co_await until([] { return LayerController::GetInstance().isAllLayerStaticOrHidden(); });
            showMissionDetailPopup(*row->map());
        }
}

// When the land's time is over, its stages show it, and a tower shows its new week.
Routine StageLayer::closeInTime() {
    auto end = _theme->missionThemeType == MissionThemeType::Tower ? _weekEnd : ThemeAccess(*_theme).until;
    if (end == 0) co_return;
    co_await untilServerTime(end + 1); // the server's clock may be a little behind
    start(fill(), "fill");
}

Routine StageLayer::fetchTowerProgress() {
    auto reply = co_await ServerConnection::GetInstance().ask(ActionGetMapProgressList("t", {_theme->theme_id}),
                                                              IfRefused::AskAgain);
    // After a refusal _progress and _weekEnd keep what they had, and fill() goes on with its rows.
    if (!reply) co_return;
    _progress = reply->mapProgressList;
    // Themes::isPlayable() reads this value to tell whether the tower is still open.
    UserDefaultZManager::GetInstance().Save(reply->endTs, "towerEndTs", FileType::GlobalDefault);
    // A reply's default endTs stands for no end: the countdown is hidden and closeInTime() has
    // nothing to wait for.
    bool ends = reply->endTs != MapProgressReply().endTs;
    timeContainer->object().setActive(ends);
    _weekEnd = ends ? reply->endTs : 0;
    timeContainer->until(_weekEnd);
}

void StageLayer::addRow(const MapDataPtr& map) {
    auto& row = PoolHelper::Spawn<UI_StageNode>(PoolType::UI, "UI_StageNode", &bGrid->object());
    auto known = std::ranges::find(_progress, map->map_id, &MapProgress::mapId);
    // -1 tells the row that no progress is known for the stage, which differs from a finish count
    // of 0.
    row.show(*_theme, map, UserTheme::find(_theme->theme_id).get(),
             known == _progress.end() ? -1 : known->mapFinishCount);
    if (map->map_id == _next) row.showNext();
    row.button().clicks.add(this, [this, map] { enter(*map); });
    row.missionDetailButton->clicks.add(this, [this, map] { showMissionDetailPopup(*map); });
}

UI_StageNode* StageLayer::rowOf(int map_id) const {
    for (auto* row : bGrid->object().componentsBelow<UI_StageNode>())
        if (row->map()->map_id == map_id) return row;
    return nullptr;
}

void StageLayer::enter(const MapData& map) {
    if (_theme->missionThemeType == MissionThemeType::WorldBoss)
        LobbySceneController::GetInstance().push("WorldBossMissionLayer", {{"map_id", map.map_id}});
    else
        StageEntrance::enter(map);
}

void StageLayer::showMissionDetailPopup(const MapData& map) {
    // Keeps the id when the popup signals teamWanted, so that the next fill() opens these details
    // again.
    MissionDetailPopupController::open(map).teamWanted.add(this, [this, id = map.map_id] { _preSelectedMapId = id; });
}
