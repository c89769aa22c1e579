#include "app/LocalPlay.h"

#include "engine/device/Device.h"
#include "engine/scene/World.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/SerializationZManager.h"
#include "game/launch/Launch.h"
#include "game/launch/TitleSeam.h"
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

Routine LocalPlay::enterStage(int map_id) {
    bool ready = false, started = false;
    co_await skipTutorial(ready);
    if (!ready) co_return restartGame();
    auto& battle = BattleScene::GetInstance();
    battle.missionOver = restartGame; // until there is a lobby to return to
    co_await battle.startMission(map_id, 1, 0, started);
}
