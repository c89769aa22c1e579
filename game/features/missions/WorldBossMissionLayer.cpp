/*
 * Fills the screen of one world boss. init finds the map and its theme and shows the pages without
 * boss data at first; Show, or a new player name, then runs reloadWorldBossInfoList, which asks
 * the server and fills the pages again with the answer. Without a theme none of this happens, so
 * _map and _theme are set wherever the pages or the request use them.
 */
#include "game/features/missions/WorldBossMissionLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoWatch.h"
#include "game/features/missions/StageEntrance.h"
#include "game/model/LocalSettingData.h"
#include "game/model/MissionRequests.h"
#include "game/model/ThemeAccess.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/net/UIAtlasManager.h"

COMPONENT(WorldBossMissionLayer)
LOBBY_SCREEN(WorldBossMissionLayer, {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap})

void WorldBossMissionLayer::init(const LayerInfo& info) {
    auto wanted = valuesOf<WorldBossMissionLayerInfo>(info);
    _world_boss_id = wanted.world_boss_id;
    _map = LocalSettingData::current()->mapList.find(wanted.map_id);
    _theme = _map ? Themes::find(_map->theme_id) : nullptr;
    if (!_theme) return;
    missionNameLabel->setText(localised(_theme->name));
    if (!_theme->bannerAssetKey.empty()) UIAtlasManager::SetSprite(_theme->bannerAssetKey, *bannerTexture);
    showPages(nullptr);
    // The id is read at the tap, so one that reloadWorldBossInfoList has found meanwhile counts.
    for (auto* page : pages()) page->challenged.set([this] { StageEntrance::enter(*_map, _world_boss_id); });
}

void WorldBossMissionLayer::onStart() {
    InfoController::GetInstance().watch<User>(this, [this](const User& user) {
        // An empty old name means that none was known yet, so only a real renaming asks the server
        // again.
        auto before = std::exchange(_name, user.name);
        if (!before.empty() && before != _name && _theme)
            start(reloadWorldBossInfoList(), "info"); // it is in the ranking
    });
}

void WorldBossMissionLayer::Show() {
    LobbyScreen::Show();
    if (!_theme) return;
    auto end = ThemeAccess(*_theme).until;
    timeContainer->object().setActive(end != 0);
    timeContainer->over.set([this] { timeContainer->object().setActive(false); });
    timeContainer->until(end);
    start(reloadWorldBossInfoList(), "info");
}

Routine WorldBossMissionLayer::reloadWorldBossInfoList() {
    auto& connection = ServerConnection::GetInstance();
    // The id that is found stays in the member, so later reloads skip this request. If no boss has
    // this theme it stays 0, and the pages keep what they show.
    if (_world_boss_id == 0) // opened from a list of stages
        if (auto bosses = co_await connection.ask(ActionWorldBossList()))
            for (auto& boss : *bosses)
                if (boss.theme_id == _theme->theme_id) _world_boss_id = boss.world_boss_id;
    if (_world_boss_id == 0) co_return;
    if (auto info = co_await connection.ask(ActionUserWorldBossInfo(_world_boss_id))) showPages(&*info);
}

void WorldBossMissionLayer::showPages(const WorldBossInfo* info) {
    for (auto* page : pages()) page->show(*_map, info);
}
