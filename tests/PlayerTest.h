#pragma once
#include "engine/assets/AssetLoader.h"
#include "engine/data/Sources.h"
#include "engine/device/Device.h"
#include "engine/device/Window.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/input/TestWorld.h"
#include "engine/text/Fonts.h"
#include "engine/text/SystemFonts.h"
#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/core/WholeFile.h"
#include "game/launch/ConnectionPopups.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/DownloadController.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/LayerController.h"
#include "server/AccountStore.h"
#include "tests/server/ServerFixture.h"

#include <boost/json/parse.hpp>

// The software driver keeps some memory until the process ends.
extern "C" inline __attribute__((used)) const char* __lsan_default_suppressions() {
    return "leak:<unknown module>";
}

// A player past the tutorial, standing where the lobby will be, with a server of his own.
//
//     SHOTS=DIR build/check/mail_tests          # saves what `shot` is called for
struct PlayerTest : ServerTest {
    TestWorld world;
    const char* shots = std::getenv("SHOTS");
    std::optional<Window> window;
    std::optional<Renderer> renderer;

    PlayerTest() {
        if (shots) {
            window.emplace(world, Window::Options{"test", 540, 960, true});
            renderer.emplace(world);
            addSystemFonts(world.service<Fonts>());
        }
        world.root().addChild("Main Camera").add<Camera>().layers = 1;
        installAssets(world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
        auto& device = world.service<Device>() = Device::desktop(data / "client");
        auto& secrets = world.service<Secrets>() = Secrets::loadOrMake(data / "client/keys.json");
        world.provide<KeyValueFiles>(std::make_unique<SerializationZManager>(device.data, device.id, secrets));
        for (auto& file : std::filesystem::directory_iterator("content/texts/en"))
            for (auto& [key, text] : Dict(parseSource(*readWholeFile(file)).as_object()))
                world.service<TextStore>().set(
                    "en", fmt::format("[[{}_{}]]", file.path().stem().string(), std::string_view(key)),
                    std::string(text.as_string()));
        ServerConnection::GetInstance().screen = std::make_unique<ConnectionPopups>();
        connect();
        Dict account = join();
        ServerConnection::setAccessToken(token);
        DBFileNames names{PACKED_CONTENT "/files", {}};
        auto manifest = boost::json::parse(*readWholeFile(PACKED_CONTENT "/manifest.json"));
        for (auto& entry : manifest.at("data").as_array())
            names.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
        InfoController::GetInstance().setInstanceInfo(std::move(names));
        ResponseParserHelper::handleLoginUserData(objectAt(account, "i"), LocalSettingData::read());
        if (shots) takeDownloads(manifest.at("asset").as_array());
    }
    void takeDownloads(const List& bundles) { // the pictures of heroes and things, as if they had been fetched
        ABFileNames names;
        for (auto& entry : bundles)
            names.bundleNameToHash[std::string(entry.at("bid").as_string())] = entry.at("hash").as_string();
        InfoController::GetInstance().setInstanceInfo(std::move(names));
        auto folder = DownloadController::folderOf(DownloadController::Asset_Bundle);
        std::filesystem::create_directories(folder.parent_path());
        std::filesystem::create_directory_symlink(PACKED_CONTENT "/files", folder);
        auto reading = world.start(AssetBundleManager::GetInstance().Initialize());
        world.runUntil([&] { return !reading.running(); });
    }
    void connect() {
        auto& connection = ServerConnection::GetInstance();
        connection.address = server->address();
        connection.http.trust = {{ServerTrust::pinOf(server->certificate())}, server->certificate()};
    }
    void disconnect() { ServerConnection::GetInstance().address = "https://127.0.0.1:1"; } // nobody is there
    void change(const std::function<void(Account&)>& change) { // of the account on the server
        AccountStore accounts(data / "accounts.sqlite");
        auto account = accounts.byToken(token);
        change(*account);
        accounts.save(*account);
    }
    void shot(const std::string& name) {
        if (!shots) return;
        world.step();
        world.service<Screen>().copy().save(std::filesystem::path(shots) / (name + ".png"));
    }
    void open(const char* layer, const Layer::LayerInfo& info = {}) {
        if (shots) BackGroundZManager::GetInstance().heroDetailBg(BGTag::Lobby);
        LayerController::GetInstance().addLayer(layer, info);
        world.run(3);
    }
};
