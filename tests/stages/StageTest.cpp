// Missions of the sample stages from the server's start reply to its accepted end.
#include "GoodPlayer.h"
#include "tests/net/ConnectionFixture.h"

#include "engine/device/Reporting.h"
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/flow/GameServices.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/InfoController.h"
#include "game/core/SerializationZManager.h"
#include "game/core/WholeFile.h"
#include "game/model/AccountRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"

#include <boost/json/parse.hpp>

namespace {
struct StageTest : ConnectionTest {
    SerializationZManager* files;
    std::unique_ptr<GameServices> services;
    TestDisplay display;
    std::shared_ptr<InGameData> run;
    Ref<GameController> game;

    StageTest() {
        auto& device = world.service<Device>();
        auto owned = std::make_unique<SerializationZManager>(data / "player", device.id, secrets);
        files = owned.get();
        world.provide<KeyValueFiles>(std::move(owned));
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
        ask({{"c", "u"}, {"a", "c"}, {"s", Tuto_Step::Finished_BATTLE | Tuto_Step::Finished_STAGE_BATTLE}});
        Dict sections;
        for (auto* name : {"us", "ui", "uh", "ut", "ug", "uf", "uc", "se", "un", "uu", "ub", "pr", "usb", "mp", "tp",
                           "tb", "ts", "sp"})
            sections[name] = List();
        EXPECT_TRUE(ResponseParserHelper::handleLoginUserData(ask({{"i", sections}}).at("i").as_object(), settings));
        services = std::make_unique<GameServices>(connection, *files);
    }

    void startMission(int map_id) {
        if (game) game->object().destroy();
        run = nullptr;
        bool done = false;
        world.root().addChild("Request").add<Runner>().start(openMission(map_id, done));
        until([&] { return done; });
        if (!run) throw std::runtime_error("no mission");
        startBattle();
    }
    Routine openMission(int map_id, bool& done) {
        auto map = LocalSettingData::current()->mapList.find(map_id);
        if (auto reply = co_await connection.send(ActionGameStart(1, 0, *map))) {
            run = reply->createRun(MissionThemeType::Normal, map->energy, {}, -1);
            run->random = Random(1);
        }
        done = true;
    }
    void startBattle() {
        if (game) game->object().destroy();
        display.left.reset();
        game = &world.root().addChild("Game").add<GameController>(*run, *services, display);
        game->startBattle();
        settle();
    }
    bool until(const std::function<bool()>& condition) {
        for (int frame = 0; frame < 60 * 600 && !condition(); ++frame) world.step();
        return condition();
    }
    void settle() {
        world.step();
        ASSERT_TRUE(until([this] { return display.left || game->canPause(); }));
    }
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
        run = std::make_shared<InGameData>();
        run->fromValue(SerializationZManager(data / "player", world.service<Device>().id, secrets)
                           .DeserializeInGameData()
                           .value());
        startBattle();
    }
    // Nobody moves a die, and the next hit is one too many.
    void loseBattle() {
        int continues = display.continues;
        for (int turn = 0; turn < 20 && !display.left && display.continues == continues; ++turn) {
            auto& leader = *run->leaderHero();
            leader.updateCurrentHp(1 - leader.currentHp());
            endMove();
        }
    }
    // Until the mission is over
    void play(GoodPlayer player) {
        for (int turn = 0; turn < 300; ++turn) {
            while (display.left == BattleDisplay::Next::Battle) startBattle();
            if (display.left) return;
            player.playTurn(*game, display);
            if (!display.left) endMove();
        }
        FAIL() << "the mission doesn't end";
    }
    struct Runner : Component {};
};
} // namespace

TEST_F(StageTest, AWonMissionBringsItsRewards) {
    struct Counting : Reporting {
        std::string told;
        void event(const std::string& category, const std::string& action, const std::string& label, int) override {
            told += category + ", " + action + ", " + label + "\n";
        }
    };
    auto* reporting = new Counting;
    world.provide<Reporting>(std::unique_ptr<Reporting>(reporting));
    int coins = User::current()->coin;
    startMission(1);
    play(GoodPlayer(20));
    EXPECT_TRUE(run->reportPending);
    EXPECT_GT(User::current()->coin, coins);
    EXPECT_EQ(user().at("coin"), User::current()->coin);
    EXPECT_TRUE(InfoController::GetInstance().getInstanceInfo<EndGameTempData>()->gainedReward);
    startMission(2); // which is open now
    game->quitMission();
    settle();
    EXPECT_EQ(reporting->told, "Stage, Stage Complete, (Map Id: 1)\nStage, Stage Exist, (Map Id: 2) | (Dis Id: 2)\n");
    EXPECT_NE(UserDefaultZManager::GetInstance().Load<std::string>(trackKey(TrackType::User), FileType::UserDefault),
              "")
        << "that a new player came so far";
}

TEST_F(StageTest, AKilledProgramGoesOnWhereItWas) {
    startMission(1);
    GoodPlayer player(20);
    for (int turn = 0; turn < 200 && display.left != BattleDisplay::Next::Lobby; ++turn) {
        if (display.left) {
            startBattle();
            continue;
        }
        auto before = run->toValue();
        restart();
        ASSERT_EQ(difference(before, run->toValue()), "");
        player.playTurn(*game, display);
        if (!display.left) endMove();
    }
    EXPECT_GT(run->leaderHero()->currentHp(), 0);
}

TEST_F(StageTest, ADefeatCanBeBoughtOffOrTaken) {
    int credit = User::current()->credit;
    startMission(1);
    int price = run->continueRequireCredits;
    ASSERT_GT(price, 0);
    display.continues = 1;
    loseBattle();
    EXPECT_EQ(run->leaderHero()->currentHp(), run->leaderHero()->maxHp());
    EXPECT_EQ(User::current()->credit, credit - price);
    EXPECT_GT(run->continueRequireCredits, price);
    loseBattle();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
    startMission(1); // the server has closed the other
}

TEST_F(StageTest, APlayerMayGiveUp) {
    startMission(1);
    game->quitMission();
    settle();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
}

TEST_F(StageTest, TheEndIsReportedThroughABadConnection) {
    startMission(1);
    game->quitMission();
    for (int lost = 0; lost < 3; ++lost) server->next({.httpStatus = 500});
    settle();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
}

// How hard the stages are for an expert, for somebody used to them and for a beginner, told by the rolls in a turn. The
// expert comes first: winning opens the next stage.
// RUNS=100 tells it more exactly.
TEST_F(StageTest, EveryStageCanBeWon) {
    auto* wanted = std::getenv("RUNS");
    int runs = wanted ? std::stoi(wanted) : 1;
    for (int stage : {1, 2, 3, 4, 5, 31, 35, 41, 51, 61, 71, 81}) {
        startMission(stage);
        auto start = run->toValue();
        fmt::print("stage {:2}", stage);
        for (int rolls : {30, 16, 3}) {
            double won = 0, turns = 0, dice = 0, left = 0;
            for (int seed = 1; seed <= runs; ++seed) {
                run = std::make_shared<InGameData>();
                run->fromValue(start);
                run->random = Random(seed);
                startBattle();
                play(GoodPlayer(rolls));
                if (HasFatalFailure()) return;
                double health = 1.0 * run->leaderHero()->currentHp() / run->leaderHero()->maxHp();
                won += health > 0;
                left += health;
                turns += run->totalTurn;
                dice += run->totalDiceCleared;
            }
            fmt::print(" | {:3.0f}% won, {:4.1f} turns, {:4.1f} dice a turn, {:3.0f}% left", 100 * won / runs,
                       turns / runs, dice / turns, 100 * left / runs);
            if (rolls > 3) EXPECT_GT(won, 0) << "stage " << stage;
        }
        fmt::print("\n");
    }
}
