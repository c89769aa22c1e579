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
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/core/WholeFile.h"
#include "game/launch/ConnectionPopups.h"
#include "game/model/AccountRequests.h"
#include "game/model/Entries.h"
#include "game/model/Price.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"
#include "game/model/UserHeroTeam.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/DownloadController.h"
#include "game/net/LocalizationHelper.h"
#include "game/ui/BackGroundZManager.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"
#include "server/Account.h"
#include "tests/AsOnServer.h"
#include "tests/server/ServerFixture.h"

#include <boost/json/parse.hpp>
#include <fmt/format.h>

#include <algorithm>

// The software driver keeps some memory until the process ends.
extern "C" inline __attribute__((used)) const char* __lsan_default_suppressions() {
    return "leak:<unknown module>";
}

// A player past the tutorial, standing where the lobby will be, with a server of his own.
//
//     SHOTS=DIR build/check/social_tests        # saves what `shot` is called for
// With TALL=1 as a tall phone shows it, with WIDE=1 as a tablet, with TEXTS=zh-Hant in Chinese
struct PlayerTest : ServerTest {
    TestWorld world;
    const char* shots = std::getenv("SHOTS");
    std::optional<Window> window;
    std::optional<Renderer> renderer;
    std::int64_t begun = 0; // the time at which the program started

    PlayerTest() {
        join();
        change([](Account& account) { // Zuzu fights in no team, so he may be sold, given away or called into one
            auto idOf = [&](int hero_id) {
                return std::ranges::find(account.heroes, hero_id, [](auto& hero) { return hero.second.hero_id; })
                    ->first;
            };
            for (auto& team : account.teams) team.member_3 = idOf(21);
        });
        DateTimeHelper::setLocalServerTime(server->time());
        startProgram();
    }
    void startProgram() { // what lies on the device and on the server is all that it knows
        if (shots) {
            window.emplace(world, Window::Options{"test", std::getenv("WIDE") ? 720 : 540,
                                                  std::getenv("TALL") ? 1200 : 960, true});
            renderer.emplace(world);
            addSystemFonts(world.service<Fonts>());
        }
        world.root().addChild("Main Camera").add<Camera>().layers = 1;
        installAssets(world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
        auto& device = world.service<Device>() = Device::desktop(data / "client");
        world.service<Secrets>() = secrets;
        world.provide<KeyValueFiles>(std::make_unique<SerializationZManager>(device.data, device.id, secrets));
        const char* language = std::getenv("TEXTS");
        LocalizationHelper::updateLocalizationByDataDict(
            {{"en", LocalizationHelper::readSources(fmt::format("content/texts/{}", language ? language : "en"))}});
        ServerConnection::GetInstance().screen = std::make_unique<ConnectionPopups>();
        connect();
        ServerConnection::setAccessToken(token);
        DBFileNames names{PACKED_CONTENT "/files", {}};
        auto manifest = boost::json::parse(*readWholeFile(PACKED_CONTENT "/manifest.json"));
        for (auto& entry : manifest.at("data").as_array())
            names.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
        InfoController::GetInstance().setInstanceInfo(std::move(names));
        static const auto settings = readSettings(); // the same for all tests
        Dict wanted;
        AddUserRequestParams(wanted);
        AddGameDataRequestParams(wanted);
        ResponseParserHelper::handleLoginUserData(ask({{"i", wanted}}).at("i").as_object(), settings);
        if (shots) takeDownloads(manifest.at("asset").as_array());
        begun = DateTimeHelper::getCurrentTimeStamp();
    }
    void restart() { // the program ends, at this very moment, and starts again
        // Replies may have put the game's clock back; it was never beyond this.
        auto time =
            std::max<std::int64_t>(DateTimeHelper::getCurrentTimeStamp(), begun + std::llround(world.clock.unscaled()));
        renderer.reset();
        window.reset();
        std::destroy_at(&world);
        std::construct_at(&world);
        DateTimeHelper::setLocalServerTime(time);
        // A test's time runs faster than the server's; an equal request of the same second would count as repeated.
        later(std::chrono::seconds(std::max<std::int64_t>(0, time - server->time()) + 2));
        startProgram();
    }
    static std::shared_ptr<const LocalSettingData> readSettings() {
        LocalSettingData settings = *LocalSettingData::read();
        // A stage opens these for players; here they are open from the start.
        for (auto feature : {"daily_mission", "event_mission", "hero_sell", "hero_swallow", "hero_summon_chip",
                             "hero_retire", "hero_awake"})
            settings.gameFeatureUnlockedDict.erase(feature);
        settings.toggleNewsBoard = false;          // else a page comes first
        settings.enableNewbieUserTracking = false; // or it would take troubles that are meant for others
        return std::make_shared<const LocalSettingData>(std::move(settings));
    }
    void takeDownloads(const List& bundles) { // the pictures of heroes and things, as if they had been fetched
        ABFileNames names;
        auto folder = DownloadController::folderOf(DownloadController::Asset_Bundle);
        std::filesystem::create_directories(folder);
        for (auto& entry : bundles) {
            std::string file(entry.at("hash").as_string());
            names.bundleNameToHash[std::string(entry.at("bid").as_string())] = file;
            if (!std::filesystem::exists(folder / file)) // the game may delete it
                std::filesystem::create_symlink(std::filesystem::absolute(PACKED_CONTENT "/files") / file,
                                                folder / file);
        }
        InfoController::GetInstance().setInstanceInfo(std::move(names));
        auto reading = world.start(AssetBundleManager::GetInstance().Initialize());
        world.runUntil([&] { return !reading.running(); });
    }
    void connect() {
        auto& connection = ServerConnection::GetInstance();
        connection.address = server->address();
        connection.http.trust = {{ServerTrust::pinOf(server->certificate())}, server->certificate()};
        connection.http.connectTimeout = 60; // a busy machine isn't a lost connection
    }
    void disconnect() { ServerConnection::GetInstance().address = "https://127.0.0.1:1"; }      // nobody is there
    void change(const std::function<void(Account&)>& change) { server->change(token, change); } // on the server
    void give(const std::function<void(Account&)>& gifts) { // there, and the client hears of it
        change(gifts);
        Dict reply = ask({{"i", {{"us", List()}, {"ui", List()}, {"uh", List()}}}}).at("i").as_object();
        ResponseParserHelper::update(reply);
        ResponseParserHelper::updateUserHeroes(reply, false);
    }
    void later(std::chrono::seconds time) { // the server's clock and the game's
        server->moveClock(time);
        DateTimeHelper::setLocalServerTime(DateTimeHelper::getCurrentTimeStamp() + time.count());
    }

    // Plays a deed again and again: each time another of its requests is refused, gets lost on its way there or back,
    // or is the last thing that the program did. Then client and server agree, nothing holds the player, and the back
    // key leads home. The deed begins with a fresh start and stops where it can't go on.
    void everyMishap(const std::function<void()>& deed) {
        constexpr struct {
            const char* name;
            bool refused, loseRequest, loseReply, programEnds;
        } mishaps[] = {{"refused", true, false, false, false},
                       {"lost on its way there", false, true, false, false},
                       {"lost on its way back", false, false, true, false},
                       {"the last thing", false, false, true, true}};
        Account before;
        change([&](Account& account) { before = account; });
        for (auto& mishap : mishaps)
            for (int request = 0;; ++request) {
                SCOPED_TRACE(fmt::format("request {} is {}", request, mishap.name));
                change([&](Account& account) { account = before; });
                restart();
                for (int i = 0; i < request; ++i) server->next({});
                constexpr std::size_t tries = 2; // one more is made by itself
                for (std::size_t i = 0; i < tries; ++i)
                    server->next({.errorCode = mishap.refused ? "2000" : "",
                                  .loseRequest = mishap.loseRequest,
                                  .loseReply = mishap.loseReply});
                try {
                    deed();
                    world.run(6);                 // until its own second try is over as well
                } catch (const std::exception&) { // what it wanted to press isn't there
                }
                if (server->calmDown() >= tries) break; // it sends no such request
                if (mishap.programEnds) restart();
                answerPopups();
                agree();
                EXPECT_TRUE(world.service<Input>().takesTouches() && world.service<Input>().takesBackKey());
                EXPECT_FALSE(Loading::IsActive());
            }
    }
    void answerPopups() {
        for (int popup = 0; popup < 9 && PopupZManager::getLatestPopup(); ++popup) {
            for (auto* button : {"FindNetworkPopup/centerBtn", "GeneralPopup/okButton"})
                if (world.shows(button)) world.tap(button);
            world.run(3);
            if (PopupZManager::getLatestPopup() && !world.shows("FindNetworkPopup")) world.press(Key::Back);
            world.run(3);
        }
        EXPECT_FALSE(PopupZManager::getLatestPopup());
    }
    virtual void agree() { expectAsOnServer(*this); }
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
