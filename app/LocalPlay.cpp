#include "app/LocalPlay.h"

#include "engine/device/Device.h"
#include "engine/scene/World.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/SerializationZManager.h"
#include "game/core/UserDefaultZManager.h"
#include "game/launch/Launch.h"
#include "game/launch/TitleSeam.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"
#include "game/net/ServerConnection.h"

LocalPlay::LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data)
    : _server({content, data / "server", 0}) {
    auto& device = world.service<Device>() = Device::desktop(data);
    auto& secrets = world.service<Secrets>() = Secrets::loadOrMake(data / "keys.json");
    world.provide<KeyValueFiles>(std::make_unique<SerializationZManager>(data, device.id, secrets));
    auto& connection = ServerConnection::GetInstance();
    connection.address = _server.address();
    connection.http.trust = {{ServerTrust::pinOf(_server.certificate())}, _server.certificate()};
}

namespace {
int nextStage() {
    auto settings = LocalSettingData::current();
    auto& files = UserDefaultZManager::GetInstance();
    int next = 1;
    for (auto& map : settings->mapList) {
        auto theme = settings->themeList.find(map->theme_id);
        if (!theme || theme->missionThemeType != MissionThemeType::Normal || !ThemeHelper::checkMapAvailable(*map))
            continue;
        next = map->map_id;
        if (!files.Load<bool>(std::to_string(next), FileType::MapCompletion)) break;
    }
    return next;
}
} // namespace

Routine LocalPlay::play(int map_id) {
    bool ready = false, inMission = false;
    co_await skipTutorial(ready);
    if (!ready) co_return restartGame();
    auto& battle = BattleScene::GetInstance();
    battle.missionOver = restartGame;
    co_await battle.resumeMission(inMission);
    if (!inMission) co_await battle.startMission(map_id ? map_id : nextStage(), 1, 0, inMission);
    if (!inMission) restartGame(); // refused, for want of energy perhaps, and the player was told so
}
