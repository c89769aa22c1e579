#include "app/LocalPlay.h"

#include "engine/assets/AssetLoader.h"
#include "engine/device/Device.h"
#include "engine/scene/World.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/core/WholeFile.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/RequestEnvelope.h"
#include "game/net/ServerConnection.h"

#include <boost/json/parse.hpp>

LocalPlay::LocalPlay(World& world, const std::filesystem::path& content, const std::filesystem::path& data)
    : _content(content),
      _server({content, data / "server", 0}) {
    auto& device = world.service<Device>() = Device::desktop(data);
    auto& secrets = world.service<Secrets>() = Secrets::loadOrMake(data / "keys.json");
    world.provide<KeyValueFiles>(std::make_unique<SerializationZManager>(data, device.id, secrets));
    auto& connection = ServerConnection::GetInstance();
    connection.address = _server.address();
    connection.http.trust = {{ServerTrust::pinOf(_server.certificate())}, _server.certificate()};
}

Routine LocalPlay::enterStage(int map_id) {
    auto& connection = ServerConnection::GetInstance();
    auto& info = InfoController::GetInstance();
    for (auto& file : std::filesystem::directory_iterator(_content / "bundles"))
        if (auto bundle = Bundle::open(file)) installAssets(World::current(), *bundle);
    DBFileNames tables{_content / "files", {}};
    auto manifest = boost::json::parse(readWholeFile(_content / "manifest.json").value());
    for (auto& entry : manifest.at("data").as_array())
        tables.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
    info.setInstanceInfo(std::move(tables));
    auto settings = std::make_shared<LocalSettingData>();
    settings->setupLocalSettingData();
    info.setInstanceInfo(std::shared_ptr<const LocalSettingData>(settings));

    auto ask = [&](Dict fields, std::optional<Dict>& reply) {
        return connection.postWithPopups(ActionName::ACTION_GETINFO, std::move(fields), false, reply);
    };
    std::optional<Dict> reply;
    auto& files = UserDefaultZManager::GetInstance();
    auto& device = World::current().service<Device>();
    if (files.Load<std::string>("access_token", FileType::UserDefault).empty()) {
        co_await ask({{"i", {{"lb", {{"yyy", "device"}}}}}}, reply);
        if (!reply) co_return;
        files.Save(device.id, "device_id", FileType::UserDefault);
        files.Save(std::string(reply->at("i").at("lb").at("yyyy").as_string()), "access_token", FileType::UserDefault);
        co_await ask({{"c", "u"}, {"a", "t"}, {"n", "Tess"}, {"g", 1}, {"z", 3}, {"h", 1}}, reply);
    }
    Dict sections;
    for (auto* name :
         {"us", "ui", "uh", "ut", "ug", "uf", "uc", "se", "un", "uu", "ub", "pr", "usb", "mp", "tp", "tb", "ts", "sp"})
        sections[name] = List();
    reply.reset();
    co_await ask({{"i", std::move(sections)}}, reply);
    if (!reply || !ResponseParserHelper::handleLoginUserData(reply->at("i").as_object(), settings)) co_return;
    bool started = false;
    co_await BattleScene::GetInstance().startMission(map_id, 1, 0, started);
}
