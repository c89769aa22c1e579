/*
 * Carries missions from the server's start reply to their end, driven frame by frame. The
 * constructor logs a player in; enterMission() then gets a run, startBattle() builds a game on it,
 * and play() lets a player object take turns until the display says where to go next. The run is
 * kept apart from the game, so a game can be destroyed and built again on the same state.
 * rehearse() plays copies of a run with other services in place, then puts the old state back.
 */
#pragma once
#include "GoodPlayer.h"
#include "tests/net/ConnectionFixture.h"

#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/GameServices.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/core/WholeFile.h"
#include "game/model/AccountRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"

#include <boost/json/parse.hpp>
#include <fmt/format.h>

// Battles of which neither the server nor the files hear
struct Rehearsal : TestServices {
    // Only a reference, so the real services must live longer than this object. Just field() and
    // settings() are passed on to them.
    BattleServices& real;
    explicit Rehearsal(BattleServices& services) : real(services) { keepSnapshots = false; }
    std::shared_ptr<const BattleField> field(int zone_id) override { return real.field(zone_id); }
    BattleSettings settings() override { return real.settings(); }
};

// A player who plays missions of the sample stages, from the server's start reply to its accepted end.
struct StageTest : ConnectionTest {
    // Points into the manager that the world owns once it has been provided.
    SerializationZManager* files;
    std::unique_ptr<BattleServices> services;
    TestDisplay display;
    std::shared_ptr<InGameData> run;
    std::string refusal; // why the latest mission didn't open
    Ref<GameController> game;

    StageTest() {
        auto& device = world.service<Device>();
        auto owned = std::make_unique<SerializationZManager>(data / "player", device.id, secrets);
        files = owned.get();
        world.provide<KeyValueFiles>(std::move(owned));
        // The manager is shared by the whole process, so what an earlier test left in its cache
        // goes before this player's values are saved.
        UserDefaultZManager::GetInstance().ClearCache();
        UserDefaultZManager::GetInstance().Save(device.id, "device_id", FileType::UserDefault);
        UserDefaultZManager::GetInstance().Save(token, "access_token", FileType::UserDefault);

        DBFileNames tables{std::filesystem::path(PACKED_CONTENT) / "files", {}};
        auto manifest =
            boost::json::parse(readWholeFile(std::filesystem::path(PACKED_CONTENT) / "manifest.json").value());
        for (auto& entry : manifest.at("data").as_array())
            tables.tableNameToHash[std::string(entry.at("table_name").as_string())] = entry.at("hash").as_string();
        InfoController::GetInstance().setInstanceInfo(std::move(tables));
        auto settings = std::make_shared<LocalSettingData>();
        settings->setupLocalSettingData();
        settings->enableNewbieUserTracking = true;
        InfoController::GetInstance().setInstanceInfo(std::shared_ptr<const LocalSettingData>(settings));
        // The steps are flags joined into one number. They are sent before the login sections are
        // fetched, so that reply can already reflect them.
        ask({{"c", "u"}, {"a", "c"}, {"s", Tuto_Step::Finished_BATTLE | Tuto_Step::Finished_STAGE_BATTLE}});
        Dict sections;
        for (auto* name : {"us", "ui", "uh", "ut", "ug", "uf", "uc", "se", "un", "uu", "ub", "pr", "usb", "mp", "tp",
                           "tb", "ts", "sp"})
            sections[name] = List();
        EXPECT_TRUE(ResponseParserHelper::handleLoginUserData(ask({{"i", sections}}).at("i").as_object(), settings));
        services = std::make_unique<GameServices>(connection, *files);
    }

    // Moves the server's clock and the client's idea of it by the same span, so that the two stay
    // together.
    void later(std::chrono::seconds span) {
        server->moveClock(span);
        DateTimeHelper::setLocalServerTime(DateTimeHelper::getCurrentTimeStamp() + span.count());
    }
    void startMission(int map_id, int helper = 0) {
        enterMission(map_id, helper);
        startBattle();
    }
    void enterMission(int map_id, int helper = 0) {
        if (game) game->object().destroy();
        run = nullptr;
        // Waits of 0, 5, 10 and so on up to 165 hours make 34 tries. As 5 and 24 have no common
        // divisor, the first 24 tries meet 24 different hours of the day.
        constexpr std::chrono::hours pause(5), week(7 * 24); // some lands have their hours, others their weekday
        for (std::chrono::hours waited(0); !run && waited < week; waited += pause) {
            if (waited.count()) later(pause);
            auto opening = world.root().addChild("Request").add<Runner>().start(openMission(map_id, helper));
            until([&] { return !opening.running(); });
        }
        if (!run) throw std::runtime_error(fmt::format("stage {} doesn't open: {}", map_id, refusal));
    }
    // After a refusal run stays null, which makes enterMission() wait and ask again, and refusal
    // keeps the latest message for its exception.
    Routine openMission(int map_id, int helper) {
        auto map = LocalSettingData::current()->mapList.find(map_id);
        auto reply = co_await connection.send(ActionGameStart(1, helper, *map));
        refusal = reply.failure.message;
        if (reply) {
            run = reply->createRun(MissionThemeType::Normal, map->energy, {}, -1);
            // A fixed seed, so that the mission's luck is the same whenever the test runs.
            run->random = Random(1);
        }
    }
    // Serves a new mission, the next battle of one and a run taken up from a file alike.
    // display.left has to be cleared, or settle() would take the last battle's end for this one's.
    void startBattle() {
        if (game) game->object().destroy();
        display.left.reset();
        game = &world.root().addChild("Game").add<GameController>(*run, *services, display);
        game->startBattle();
        settle();
    }
    // The condition is asked before each step, so one that holds already costs no frame. After
    // 36,000 frames the answer is false.
    bool until(const std::function<bool()>& condition) {
        for (int frame = 0; frame < 60 * 600 && !condition(); ++frame) world.step();
        return condition();
    }
    // One step comes first, because canPause() may still hold from before the latest input. A
    // failed assertion leaves only this method; the caller goes on.
    void settle() {
        world.step();
        ASSERT_TRUE(until([this] { return display.left || game->canPause(); }));
    }
    // A player who has moved a die has started the input already; for one who hasn't, it is
    // started here, since the end needs a beginning. The cast throws std::bad_cast in a state that
    // takes no input.
    void endMove() {
        auto& turn = dynamic_cast<IGameStateInput&>(*game->gameState());
        if (!turn.inputStarted()) turn.inputStart();
        turn.inputEnd();
        settle();
    }
    // As if the program had been killed and started again
    void restart() {
        game->object().destroy();
        world.step();
        // A new manager reads the file, so nothing that the old one holds in memory can help.
        takeUp(SerializationZManager(data / "player", world.service<Device>().id, secrets)
                   .DeserializeInGameData()
                   .value());
        startBattle();
    }
    // Nobody moves a die, and the next hit is one too many.
    void loseBattle() {
        int continues = display.continues;
        for (int turn = 0; turn < 20 && !display.left && display.continues == continues; ++turn) {
            // Leaves the leader one point of health: at 40, the change is 1 - 40 = -39.
            auto& leader = *run->leaderHero();
            leader.updateCurrentHp(1 - leader.currentHp());
            endMove();
        }
    }
    // How many of these tries somebody wins who has nothing but this mission's heroes
    template <class Player> int rehearse(Player player, int tries) {
        auto before = run->toValue();
        // Kept here, since the Rehearsal refers to these services until they are put back.
        auto real = std::exchange(services, nullptr);
        services = std::make_unique<Rehearsal>(*real);
        int won = 0;
        for (int seed = 1; seed <= tries; ++seed) {
            // Every try begins with the same state and differs only in its seed, so the count can
            // be repeated.
            takeUp(before);
            run->random = Random(seed);
            startBattle();
            // The player is passed by value, so what he remembers of one try doesn't reach the
            // next.
            play(player);
            won += run->leaderHero()->currentHp() > 0;
        }
        // The last game was built on the Rehearsal, which the next line deletes, so it has to go
        // first. Afterwards there is no game until startBattle() is called.
        if (game) game->object().destroy();
        services = std::move(real);
        takeUp(before);
        return won;
    }
    void takeUp(const Value& before) {
        run = std::make_shared<InGameData>();
        run->fromValue(before);
    }
    // Until the mission is over
    template <class Player> void play(Player player) {
        for (int turn = 0; turn < 300; ++turn) {
            while (display.left == BattleDisplay::Next::Battle) startBattle();
            // Any other place than a next battle means that the mission is over.
            if (display.left) return;
            player.playTurn(*game, display);
            // The player's own turn may have ended the battle, and then no move is left to end.
            if (!display.left) endMove();
        }
        FAIL() << "the mission doesn't end";
    }
    // Has nothing of its own; it gives openMission()'s routine a component to run on.
    struct Runner : Component {};
};
