/*
 * Plays missions of the sample stages to their end and checks what client and server hold
 * afterwards: rewards, bought continues, given up battles, restarts and lost replies. Other tests
 * measure how often players win, whose skill is told by the rolls they may make in a turn. A later
 * stage opens by winning earlier ones, so tests that need one play up to it first, and the order
 * of missions within a test matters.
 */
#include "StageFixture.h"

#include "engine/device/Reporting.h"

TEST_F(StageTest, AWonMissionBringsItsRewards) {
    struct Counting : Reporting {
        std::string told;
        void event(const std::string& category, const std::string& action, const std::string& label, int) override {
            told += category + ", " + action + ", " + label + "\n";
        }
    };
    // The world owns the object; the plain pointer is for reading what was told.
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
    // One event for the won mission and one for the abandoned, in this order. The whole text is
    // compared, so a doubled event fails too.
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
        // The program is killed before every turn, and the state read back is compared before
        // anybody plays on. A value that isn't kept therefore shows at the turn in which it first
        // differs.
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
    // The display agrees to one continue. The first defeat uses it up and is paid for, the second
    // finds none left and ends in the lobby.
    display.continues = 1;
    loseBattle();
    EXPECT_EQ(run->leaderHero()->currentHp(), run->leaderHero()->maxHp());
    EXPECT_EQ(User::current()->credit, credit - price);
    EXPECT_GT(run->continueRequireCredits, price);
    loseBattle();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
    startMission(1); // the server has closed the other
}

// Maintenance starts the game anew, wherever it is. Only what may have been paid for is asked for again.
TEST_F(StageTest, AContinueThatMaintenanceEndsIsNeitherPaidUnaskedNorTwice) {
    for (bool paid : {false, true}) {
        SCOPED_TRACE(paid ? "its answer was lost" : "refused");
        startMission(1);
        auto credit = user().at("credit").to_number<int>();
        int price = run->continueRequireCredits;
        display.continues = 1;
        // The first entry meets the request to continue, the second its repetition. If paid, the
        // server takes the credit but its reply is lost; otherwise it refuses at once. In both
        // cases the repetition is refused.
        server->next({.errorCode = paid ? "" : "100001", .loseReply = paid});
        server->next({.errorCode = "100001"});
        run->leaderHero()->updateCurrentHp(1 - run->leaderHero()->currentHp());
        // loseBattle() won't do here: its settle() demands a battle that goes on or ends, while
        // this loop stops waiting as soon as the continue has been used.
        while (display.continues) {
            auto& turn = dynamic_cast<IGameStateInput&>(*game->gameState());
            turn.inputStart();
            turn.inputEnd();
            until([&] { return !display.continues || game->canPause(); });
        }
        world.run(10); // both tries
        restart();
        // If paid, the restarted game asks for the same continue again and the battle goes on, so
        // left is empty. If refused, the player faces his defeat again, has no continue left and
        // leaves.
        EXPECT_EQ(display.left.has_value(), !paid) << "he was asked again, and gave up";
        // This is the server's own figure: the price goes once at most, however often it was asked
        // for.
        EXPECT_EQ(user().at("credit").to_number<int>(), credit - (paid ? price : 0));
    }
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
    // Nobody presses anything after this, so the client has to get past the three failures by
    // itself.
    for (int lost = 0; lost < 3; ++lost) server->next({.httpStatus = 500});
    settle();
    EXPECT_EQ(display.left, BattleDisplay::Next::Lobby);
}

// The first stages are a beginner's, who rolls three dice in a turn. Luck wins none.
TEST_F(StageTest, BeginnersWinWhereLuckDoesNot) {
    // RUNS in the environment replaces the 20 tries; std::stoi throws if it doesn't begin with a
    // number.
    auto* wanted = std::getenv("RUNS");
    int tries = wanted ? std::stoi(wanted) : 20;
    for (auto [stage, share] : {std::pair(1, 0.95), {2, 0.9}, {3, 0.8}}) {
        // No battle is started yet, since rehearse() builds its own from this run.
        enterMission(stage);
        int won = rehearse(GoodPlayer(3), tries), lucky = rehearse(LuckyPlayer(), tries);
        fmt::print("stage {}: a beginner wins {} of {}, luck {}\n", stage, won, tries, lucky);
        // With 20 tries the beginner needs 19, 18 and 16 wins on the three stages, and luck may
        // have 2 at most.
        EXPECT_GE(won, share * tries) << "stage " << stage;
        EXPECT_LE(lucky, 0.1 * tries) << "stage " << stage;
        // rehearse() has destroyed its last game and taken up the untouched run. Only this battle,
        // played with the real services, lets the server hear of a victory.
        startBattle();
        play(GoodPlayer(30)); // which opens the next one
    }
}

TEST_F(StageTest, TheFirstChestHasAnOpenWayToItsKey) {
    startMission(1);
    play(GoodPlayer(30));
    startMission(2);
    GoodPlayer player(30);
    for (int turn = 0; turn < 100 && run->getCurrentDistrict()->type != District::DistrictType::chest; ++turn) {
        player.playTurn(*game, display);
        if (!display.left) endMove();
    }
    // Builds the chest's battle afresh, so that the board is looked at before anybody rolls a die.
    startBattle();
    auto& board = game->board();
    IntVector2 cell(1, 3), key = board.keyCoor();
    auto* chest = board.getTakenDice(cell);
    ASSERT_TRUE(chest && chest->diceTopFaceElementType() == Element::Chest);
    EXPECT_EQ(key.z, cell.z);
    // Walks along the row from the cell beside the chest to the key's own: with a key at x = 4,
    // the cells 2, 3 and 4 have to be free.
    for (++cell.x; cell.x <= key.x; ++cell.x) EXPECT_TRUE(board.checkIfGridFree(cell));
}

TEST_F(StageTest, TheFirstStageCanBeWonForThePlayer) {
    // Stays in his turn until the battle is left, so play() finds display.left set and has no move
    // to end for him.
    struct Onlooker {
        void playTurn(GameController& game, const TestDisplay& display) {
            game.setAutoMode(true);
            World::current().runUntil([&] { return display.left.has_value(); }, 600);
        }
    };
    constexpr int tries = 10;
    enterMission(1);
    EXPECT_GE(rehearse(Onlooker(), tries), tries - 1);
}

// How hard the stages are for an expert, for somebody used to them and for a beginner, told by the rolls in a turn. The
// expert comes first: winning opens the next stage.
// RUNS=100 tells it more exactly.
TEST_F(StageTest, EveryStageCanBeWon) {
    auto* wanted = std::getenv("RUNS");
    int runs = wanted ? std::stoi(wanted) : 1;
    server->change(token, [](Account& account) {
        for (auto& theme : LocalSettingData::current()->themeList) // all keys are his
            if (theme->needsKey()) account.unlockedThemes[theme->theme_id] = 1LL << 40;
    });
    for (int stage : {1,  2,  3,  4,  5,  6,   7,   8,   9,   10,  151, 31,  35,  41,  51,
                      61, 62, 71, 81, 93, 102, 103, 111, 121, 131, 141, 161, 171, 181, 201}) {
        startMission(stage);
        auto start = run->toValue();
        fmt::print("stage {:2}", stage);
        for (int rolls : {30, 10, 3}) {
            double won = 0, turns = 0, dice = 0, left = 0;
            for (int seed = 1; seed <= runs; ++seed) {
                // Each try takes up a copy of the same start. Unlike in rehearse(), the real
                // services stay in place, because a victory has to open further stages.
                run = std::make_shared<InGameData>();
                run->fromValue(start);
                run->random = Random(seed);
                startBattle();
                play(GoodPlayer(rolls));
                // A failed assertion in play() leaves only play() itself. Without this question
                // the sums would go on with an unfinished mission.
                if (HasFatalFailure()) return;
                // The factor 1.0 makes this a fraction: 30 of 120 gives 0.25.
                double health = 1.0 * run->leaderHero()->currentHp() / run->leaderHero()->maxHp();
                won += health > 0;
                left += health;
                turns += run->totalTurn;
                dice += run->totalDiceCleared;
            }
            // Dice a turn are all dice by all turns, not a mean of the tries: 30 dice in 10 turns
            // and 10 in 2 give 40 / 12, about 3.3.
            fmt::print(" | {:3.0f}% won, {:4.1f} turns, {:4.1f} dice a turn, {:3.0f}% left", 100 * won / runs,
                       turns / runs, dice / turns, 100 * left / runs);
            // The expert has to win at least one try; the other two are only printed.
            if (rolls == 30) EXPECT_GT(won, 0) << "stage " << stage;
        }
        fmt::print("\n");
    }
}
