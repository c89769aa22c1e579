// A new player's first minutes
#include "engine/base/Log.h"
#include "engine/scene/Scenes.h"
#include "engine/template/Templates.h"
#include "engine/ui/Panel.h"
#include "game/battle/flow/GameStates.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/InfoController.h"
#include "game/features/constellation/Extraction.h"
#include "game/features/lobby/LobbyScene.h"
#include "game/features/lobby/MainMenuLayer.h"
#include "game/features/tutorial/Tuto_BossInfoPopupController.h"
#include "game/features/tutorial/Tuto_GameController.h"
#include "game/features/tutorial/Tuto_MapSceneController.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/AssetBundleManager.h"
#include "game/net/DownloadController.h"
#include "tests/FingerPlayer.h"
#include "tests/LaunchedGame.h"
#include "tests/PlayerTest.h"

#include <deque>

namespace {
// Plays the first minutes of a new account from the title to the lobby, and also enters single
// phases directly. The phase in Tuto_Data is the thread: reaches() lets the player follow the
// finger until a phase comes, while enter() sets one and loads a scene that starts from it. Tests
// of single lessons then wait with hisTurn(), move dice and end the turn with endTurn(), and look
// at the phase again. begin() has to come before these helpers, as it installs the story and
// creates the player.
struct StoryAlone : TutorialStory { // without the tour, whose finger holds the back key
    Routine joinLobby() override { return {}; }
};

struct StoryTest : PlayerTest {
    // begin() puts a new one here each time, so slips and restless have to be set after it.
    std::optional<FingerPlayer> player;
    int picture = 0;

    // Keeps just the id and the creation time of the prepared account, so that he stays the same
    // user while all progress is back at its defaults; the restart then lets the client begin with
    // that account.
    StoryTest() {
        change([](Account& account) { // he hasn't played yet
            Account fresh;
            fresh.id = account.id;
            fresh.create_ts = account.create_ts;
            account = fresh;
        });
        restart();
    }
    void begin() { // as from the title
        world.provide<Tutorial>(std::make_unique<StoryAlone>());
        world.at("Main Camera").setActive(false); // the scenes bring their own
        player.emplace(world);
        // The number keeps counting over several begin() calls, so the pictures of one test sort
        // in the order they were taken; a first one in phase 1.1 begins with 00-1.1-.
        player->before = [this](auto& deed) { shot(fmt::format("{:02}-{}-{}", picture++, phase(), nameOf(deed))); };
        Awaited{Tutorial::GetInstance().begin()};
    }
    static std::string nameOf(std::string deed) {
        std::ranges::replace_if(deed, [](char c) { return c == ' ' || c == '/'; }, '-');
        return deed;
    }
    std::string phase() const { return Tuto_Data::current()->current_phase; }
    Tuto_GameController* lesson() { return world.root().componentBelow<Tuto_GameController>(); }
    bool isHome() { return world.shows("LobbyLayer") && !Loading::IsActive(); }
    // ASSERT_TRUE leaves this method alone, not the test that calls it: the failure is recorded,
    // and the test's next line still runs.
    void skip(const char* button) {
        ASSERT_TRUE(player->playUntil([&] { return world.shows(button); })) << phase() << ", " << player->doing;
        EXPECT_TRUE(world.tap(button));
    }
    bool comesHome() {
        bool home = player->playUntil([&] { return isHome(); });
        EXPECT_TRUE(home) << phase() << ", " << player->doing;
        return home;
    }
    // --- As somebody plays who knows where the dice belong
    bool hisTurn() { // whatever is said before
        auto waits = [&] { return lesson() && lesson()->canPause() && lesson()->input().acceptsInput(); };
        // For at most 60 seconds of unscaled time he looks every 0.4 seconds: a queued dialog is
        // tapped away, another popup is closed with the back key.
        for (double end = world.clock.unscaled() + 60; !waits() && world.clock.unscaled() < end; world.run(0.4))
            if (PopupQueueController::GetInstance().getCurrentPopup())
                world.tap("DialogPopup/tapArea");
            else if (PopupZManager::getLatestPopup())
                world.press(Key::Back);
        return waits();
    }
    bool roll(int die, IntVector2 goal) { // the shortest free way
        auto& board = lesson()->board();
        // The search runs backwards from the goal, ring by ring, so each cell found gets the side
        // to which a die there must roll next. The goal's own entry is a mere placeholder, which
        // the walk below doesn't use.
        std::map<IntVector2, Direction> ways{{goal, {}}};
        std::deque<IntVector2> reached{goal};
        IntVector2 here = board.find(die)->coordinate;
        // The die's own cell is occupied by itself, so it is let in apart from the free ones. Once
        // it is found, the way is complete; if the queue runs dry before, there is no way, and the
        // die stays.
        for (; !reached.empty() && !ways.contains(here); reached.pop_front())
            for (Direction side : Direction::sides)
                if (auto cell = reached.front() - side.vector(); cell == here || board.checkIfGridFree(cell))
                    if (ways.try_emplace(cell, side).second) reached.push_back(cell);
        // The position is read from the board after each move. A die already on the goal skips
        // both loops and counts as arrived; a refused move ends the walk, and the comparison below
        // says no.
        while (here != goal && ways.contains(here) && board.moveDice(die, ways.at(here)))
            here = board.find(die)->coordinate;
        return here == goal;
    }
    void endTurn(const std::string& filled = {}) { // with dice on these cells and nowhere else, a chest first
        auto& board = lesson()->board();
        auto cells = LessonStep::cells(filled);
        std::deque<int> dice, others;
        // Sorts the dice into those to be used and the others. A die already on a wanted cell goes
        // to the others, since it would block the one sent there; a chest is used wherever it
        // lies.
        for (auto& die : board.activeDices()) {
            bool chest = die.diceTopFaceElementType() == Element::Chest;
            bool there = std::ranges::count(cells, die.coordinate) > 0;
            if (chest)
                dice.push_front(die.id);
            else
                (there || dice.size() >= cells.size() ? others : dice).push_back(die.id);
        }
        // A chest found late makes one too many: for two cells, a and b are taken, then chest c
        // gives c, a, b, and b has to leave.
        for (; dice.size() > cells.size(); dice.pop_back()) others.push_back(dice.back());
        std::vector<int> leaving(others.begin(), others.end());
        // Without cells the dice stay as they lie, and just the turn ends.
        if (!filled.empty()) world.start(lesson()->view.diceDestroyed(board.removeDices(leaving)));
        constexpr int patience = 50;
        for (int i = 0; i < patience && !cells.empty(); ++i) { // whose way is blocked waits for the others
            int die = dice.front();
            IntVector2 goal = cells.front();
            dice.pop_front();
            cells.erase(cells.begin());
            // If the way is blocked, die and goal go to the back together, so they stay a pair,
            // and the chest keeps the first cell.
            if (roll(die, goal)) continue;
            dice.push_back(die);
            cells.push_back(goal);
        }
        EXPECT_TRUE(cells.empty());
        // The dice were rolled on the board itself, so the blocks have to be looked for before the
        // turn is judged.
        board.checkIfCreatedAnyBlocks();
        // Throws std::bad_cast unless the game is at the start of a turn, so hisTurn() belongs
        // before endTurn().
        dynamic_cast<TurnStart_GameState&>(*lesson()->gameState()).inputEnd();
        world.run(1);
    }
    // The phase is set first, because the scene goes by it when it starts.
    void enter(const char* scene, const char* phase) {
        Tuto_Data::setPhase(phase);
        Loading::LoadScene(scene);
        world.run(3);
    }

    bool reaches(std::string_view wanted) {
        bool there = player->playUntil([&] { return phase() == wanted; });
        EXPECT_TRUE(there) << phase() << " instead of " << wanted << ", " << player->doing;
        return there;
    }
};

// Launches the game itself, up to its title, instead of beginning with a prepared account.
struct NewDeviceTest : LaunchedGame {};
} // namespace

TEST_F(StoryTest, WhoeverFollowsTheFingerComesHome) {
    begin();
    player->slips = 2; // a wrong move costs a line, and he tries again
    ASSERT_TRUE(
        player->playUntil([&] { return world.shows("MapFloatingText") && !world.text("MapFloatingText").empty(); }));
    // Kept now, as the text is long gone when the reward it announced can be compared after 4.2.
    std::string found = world.text("MapFloatingText");
    for (auto* step : {"1.3", "1.3.1", "1.4", "1.7", "1.8", "4.1", "4.2"}) ASSERT_TRUE(reaches(step));
    Reward reward = Tuto_Data::current()->completeTutoReward;
    EXPECT_EQ(found, fmt::format("Coin: +{}", reward.TryGetCoin().value_or(0)));
    ASSERT_TRUE(comesHome());
    EXPECT_EQ(User::current()->name, "Nora");
    change([](Account& account) {
        EXPECT_EQ(account.zodiac, 3);
        EXPECT_TRUE(account.tutor_complete && account.tutor_step & Tuto_Step::Finished_DEMO);
    });
}

TEST_F(StoryTest, WhoeverTapsAroundComesHomeToo) {
    Account newcomer;
    change([&](Account& account) { newcomer = account; });
    for (unsigned draw = 1; draw <= 3; ++draw) {
        SCOPED_TRACE(draw);
        change([&](Account& account) { account = newcomer; });
        restart();
        begin();
        // Seeded with the round's number, which the trace names, so a failing round can be
        // repeated. The player borrows the generator, so it has to outlive his playing in this
        // round.
        std::mt19937 chance(draw);
        player->restless = &chance;
        EXPECT_TRUE(comesHome());
    }
}

TEST_F(StoryTest, WhoeverHasSeenEnoughComesHomeToo) {
    begin();
    skip("Tuto_MapScene/skipBtn/button");
    ASSERT_TRUE(reaches("4.1"));
    change([](Account& account) { EXPECT_EQ(account.tutor_step, 0); }); // he may see it another time
    skip("Tuto_MapScene/skipBtn/button");
    ASSERT_TRUE(comesHome());
}

TEST_F(StoryTest, TheBattleEndsOnceHoweverItEnds) {
    begin();
    ASSERT_TRUE(reaches("1.3.1"));
    auto& run = lesson()->inGameData;
    // updateCurrentHp() takes a difference: with 80 left, 1 - 80 = -79 leaves 1, so the next blow
    // fells the leader.
    run.leaderHero()->updateCurrentHp(1 - run.leaderHero()->currentHp()); // defeated, they get up again
    run.inGameEnemyList.front()->isTargeted = true;                       // before anybody asks him to
    ASSERT_TRUE(reaches("1.4"));
    ASSERT_TRUE(reaches("1.7"));
    // Finds the first marked enemy, so the mark set too early on the front one must be gone by
    // now, unless he is the one at P_3.
    auto target = std::ranges::find_if(run.inGameEnemyList, [](auto& enemy) { return enemy->isTargeted; });
    EXPECT_TRUE(target != run.inGameEnemyList.end() && (*target)->pos == InGame_Enemy::Enemy_Pos::P_3);
    for (auto& enemy : run.inGameEnemyList) enemy->updateCurrentHp(1 - enemy->currentHp()); // too early
    ASSERT_TRUE(reaches("4.1"));
    EXPECT_TRUE(player->playUntil([&] { return world.shows("CreateUserLayer"); }));

    change([](Account& account) { account.tutor_step = 0; }); // somebody else, who skips it
    restart();
    begin();
    skip("TutoSkip/button");
    ASSERT_TRUE(reaches("4.1"));
    EXPECT_TRUE(comesHome());
}

// A tap on the dice brings the camera back from the enemies, whom he is to look at.
TEST_F(StoryTest, ATapTooManyAfterTheWordsIsHarmless) {
    begin();
    // Each moment is a delay after the camera has turned to the enemies, so the tap falls at
    // different points of what follows.
    for (double moment : {0.1, 0.15, 0.2, 0.25, 0.3}) {
        SCOPED_TRACE(moment);
        enter("Tuto_GameScene", "1.4");
        ASSERT_TRUE(world.runUntil([&] { return world.shows("DialogPopup/tapArea"); }, 20));
        // Goes on frame by frame, so that the delay is counted from the very frame in which the
        // camera is panned.
        while (!lesson()->view.isPanned()) {
            if (world.shows("DialogPopup/tapArea")) world.tap("DialogPopup/tapArea");
            world.step();
        }
        world.run(moment);
        auto& screen = world.service<Screen>();
        glm::vec2 dice(screen.width * 0.5f, screen.height * 0.15f);
        world.service<Input>().touchDown(0, dice);
        world.step();
        world.service<Input>().touchUp(0, dice);
        ASSERT_TRUE(reaches("1.7"));
    }
}

// The program may end anywhere on the way.
TEST_F(StoryTest, GoesOnSensiblyAfterARestart) {
    // An unfinished first part starts over at 1.1, the profile at 4.1 is taken up where it was,
    // and after 4.2 the phase stays empty, since nothing is left to tell.
    struct {
        const char *endsAt, *beginsAt;
    } constexpr cases[] = {{"1.3", "1.1"}, {"1.8", "1.1"}, {"4.1", "4.1"}, {"4.2", ""}};
    // The cases build on each other: once 4.1 is reached, begin() no longer leads through 1.3 or
    // 1.8, so those two have to come first.
    for (auto& [endsAt, beginsAt] : cases) {
        SCOPED_TRACE(endsAt);
        begin();
        ASSERT_TRUE(reaches(endsAt));
        restart();
        begin();
        world.run(0.5);
        EXPECT_EQ(phase(), beginsAt);
    }
}

// Whatever happens to a request, the player gets on.
TEST_F(StoryTest, NoRequestKeepsHimFromHome) {
    everyMishap([&] {
        begin();
        skip("Tuto_MapScene/skipBtn/button");
        skip("Tuto_MapScene/skipBtn/button");
        EXPECT_TRUE(comesHome());
    });
}

// --- What nothing leads to yet

TEST_F(StoryTest, EveryStepKnowsTheRightMove) {
    InGameData run;
    // Lays dice on these cells alone, all alike, and asks the step. Where the step names no sign,
    // fire is taken.
    auto accepts = [&](const LessonStep& step, std::vector<IntVector2> cells) {
        SavedBoard saved;
        auto sign = step.sign.empty() ? Element(Element::Fire) : *LessonStep::elementOf(step.sign.front());
        for (auto& cell : cells) saved[cell] = {{}, DiceFaces(sign), Grid_State::Ready};
        DiceController board(run, {0, 0, 7, 7, {}}, {});
        board.spawnInitialDices(saved, false, {-1, -1}, true, {});
        board.checkIfCreatedAnyBlocks();
        return step.accepts(board);
    };
    for (auto* name : {"firstBattle", "otherBattles"})
        for (auto& step : Lesson::read(name).steps) {
            SCOPED_TRACE(step.phase);
            if (step.marked) continue;
            auto filled = LessonStep::cells(step.filled), other = LessonStep::cells(step.orFilled);
            EXPECT_TRUE(accepts(step, filled) && (other.empty() || accepts(step, other)));
            // Nothing could be displaced here, and back() of an empty vector is undefined.
            if (filled.empty()) continue;
            // One die is moved far away: of 6|5 5|5 there remain 6|5 and 0|6, which don't touch
            // and make no block.
            filled.back() = {0, 6};
            EXPECT_FALSE(accepts(step, filled));
        }
}

TEST_F(StoryTest, TheRightMoveLeadsOnAndAWrongOneIsTriedAgain) {
    struct {
        // Mostly the wrong move leads back to the same phase, but from 362_8.0 it leads to
        // 362_8.2, where the same cells are still right.
        const char *phase, *wrong, *filled, *next; // `wrong`: the phase in which it is tried again
    } constexpr cases[] = {{"4.2.1", "4.2.1", "4|5 5|5 3|3", "4.3"},
                           {"4.3.1", "4.3.1", "4|1 4|2 5|2 4|3 3|3", "4.3.1"}, // nothing follows in this battle
                           {"5.3.2", "5.3.2", "6|5 5|5", "5.4"},
                           {"5.4.2", "5.4.2", "4|1 4|2 5|5 6|5", "5.4.2"},
                           {"5.5.3", "5.5.3", "6|1 6|2 6|3 6|4 6|5 5|5", "5.5.4"},
                           {"362_8.01", "362_8.01", "2|3 1|3", "362_8.0"},
                           {"362_8.0", "362_8.2", "1|3 2|3 4|1 5|1", "362_8.4"},
                           {"362_13", "362_13", "4|2", "362_13.1"}};
    begin();
    for (auto& [phase, wrong, filled, next] : cases) {
        SCOPED_TRACE(phase);
        enter("Tuto_GameScene", phase);
        ASSERT_TRUE(hisTurn());
        shot(fmt::format("lesson-{}", phase));
        endTurn("0|6");
        ASSERT_TRUE(hisTurn());
        EXPECT_EQ(this->phase(), wrong);
        endTurn(filled);
        ASSERT_TRUE(hisTurn());
        EXPECT_EQ(this->phase(), next);
    }
    // Belongs to the last case, whose chest was rolled to 4|2; a case added behind it would change
    // what is looked at.
    EXPECT_TRUE(lesson()->inGameData.isChestOpened);
}

TEST_F(StoryTest, AChestShowsWhatThereIsToWin) {
    begin();
    enter("Tuto_GameScene", "5.8");
    ASSERT_TRUE(hisTurn());
    auto& run = lesson()->inGameData;
    run.getCurrentDistrict()->chestReward = Reward(Dict{{"item", {{"1001", 1}}}});
    endTurn("5|1");
    ASSERT_TRUE(world.runUntil([&] { return world.shows("RewardFlight"); }, 10));
    glm::vec2 place{0};
    for (; world.shows("RewardFlight"); world.step()) place = GuideMark::placeOf(world.at("RewardFlight"));
    // Up to 60 off is allowed: -400, -790 is about 21 away and passes.
    EXPECT_LT(glm::distance(place, {-415, -805}), 60) << place.x << ", " << place.y; // down to the leader
    EXPECT_FALSE(run.allChestGainedReward);                                          // it isn't his
}

TEST_F(StoryTest, TheFingerShowsMovesOfSeveralDrags) {
    begin();
    for (auto [phase, next] : {std::pair{"362_8.2", "362_8.4"}, {"362_13", "362_13.1"}}) {
        enter("Tuto_GameScene", phase);
        player->slips = 1;
        EXPECT_TRUE(reaches(next));
    }
}

TEST_F(StoryTest, ABossAppearsAfterASecondTurn) {
    begin();
    enter("Tuto_GameScene", "363_13.1");
    ASSERT_TRUE(hisTurn());
    lesson()->inGameData.allAlivesInGameEnemyList().front()->isBoss = true;
    for (int turn = 1; turn <= 2; ++turn) {
        EXPECT_EQ(phase(), "363_13.1");
        endTurn();
        if (turn == 1) ASSERT_TRUE(hisTurn());
    }
    ASSERT_TRUE(world.runUntil([&] { return world.shows("TutoBossInfoPopup"); }, 30));
    world.run(1);
    shot("boss_appears");
    world.tap("TutoSkip/button"); // that isn't possible now
    EXPECT_EQ(phase(), "363_13");
    world.tap("TutoBossInfoPopup/okButton");
    world.run(2);
    endTurn();
    ASSERT_TRUE(hisTurn());
    world.run(1);
    EXPECT_FALSE(world.shows("TutoBossInfoPopup")); // they know each other
}

TEST_F(StoryTest, WhatIsShownAgainAndAgainCanBeSkipped) {
    begin();
    enter("Tuto_GameScene", "364_2");
    // True as soon as the shown finger touches the board, so two full rounds of on and off prove
    // that the move is shown repeatedly.
    auto shown = [&] { return world.runUntil([&] { return lesson() && lesson()->input().touching(); }, 20); };
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(shown());
        ASSERT_TRUE(world.runUntil([&] { return !lesson()->input().touching(); }, 20));
    }
    ASSERT_TRUE(shown());
    EXPECT_TRUE(world.tap("TutoSkip/button"));
    EXPECT_TRUE(reaches("362_13"));
}

TEST_F(StoryTest, AMoveIsShownAndThenTried) {
    begin();
    // Without enter(), whose three seconds could run past the first touch.
    Tuto_Data::setPhase("9.3");
    Loading::LoadScene("Tuto_GameScene");
    ASSERT_TRUE(world.runUntil([&] { return lesson() && lesson()->input().touching(); }, 10));
    world.run(2);
    auto& board = lesson()->board();
    EXPECT_EQ(std::ranges::count_if(board.activeDices(), [&](auto& die) { return board.isShaking(die); }), 4);
    ASSERT_TRUE(reaches("9.3.2"));
    lesson()->inGameData.bestComboBlockList.clear(); // luck may have brought larger blocks before
    ASSERT_TRUE(player->playUntil([&] { return world.shows("heroActiveSkillTrigger"); }));
    std::vector<Element::Type> cleared;
    for (auto& block : lesson()->inGameData.bestComboBlockList) cleared.push_back(block.type);
    EXPECT_EQ(cleared, std::vector({Element::Thunder, Element::Wood, Element::Fire, Element::Water}));
    EXPECT_TRUE(reaches("4.1")) << "after a boss whom nobody expected";
}

TEST_F(StoryTest, TheMapBeginsAsThePhaseSays) {
    struct {
        const char* phase;
        int party; // its district
        bool points = false;
        DistrictIconType next = DistrictIconType::Null;
    } constexpr cases[] = {{"4.4", 5},
                           {"5.10.1", 5, false, DistrictIconType::Normal},
                           {"5.15", 6, false, DistrictIconType::Explorated},
                           {"9.4", 5, true}};
    begin();
    for (auto& [phase, party, points, next] : cases) {
        SCOPED_TRACE(phase);
        Tuto_Data::setPhase(phase);
        Loading::LoadScene("Tuto_MapScene");
        world.run(2);
        auto map = [&] { return world.root().componentBelow<Tuto_MapSceneController>(); };
        ASSERT_TRUE(player->playUntil([&] { return map() && map()->mapCamera->takesTouches; }, 30));
        world.run(0.5);
        EXPECT_EQ(map()->inGameData()->currentDistrictId, party);
        EXPECT_EQ(map()->districtNode(6)->iconType(), next);
        EXPECT_EQ(world.shows("Guide/pointer"), points);
        shot(fmt::format("map-{}", phase));
    }
}

TEST_F(StoryTest, WhomToStrikeAndWhoseSkillIsFreeDependsOnWhoStillStands) {
    takeDownloads(boost::json::parse(*readWholeFile(PACKED_CONTENT "/manifest.json")).at("asset").as_array());
    begin();
    Tuto_Data::setPhase("5.8.2");
    Loading::LoadScene("Tuto_MapScene");
    EXPECT_TRUE(player->playUntil([&] { // where he will fight
        auto* map = world.root().componentBelow<Tuto_MapSceneController>();
        return map && map->districtNode(6) && map->districtNode(6)->iconType() == DistrictIconType::Enemy;
    }));
    ASSERT_TRUE(reaches("5.10") && player->playUntil([&] { return lesson(); }));
    auto& run = lesson()->inGameData;
    // Collects the places of the heroes whose skill can be used now, in list order: 2, 3 and 4
    // give "234", nobody gives an empty text.
    auto free = [&] {
        std::string places;
        for (auto& hero : run.inGameHeroList)
            if (hero->isActiveSkillAvailible && hero->isActiveSkillCD_Ready()) places += std::to_string(int(hero->pos));
        return places;
    };
    for (int place : {4, 2}) {
        // Starts empty in each round, and just the living are searched, so the one struck down
        // before can't be taken again.
        InGame_Enemy* chosen = nullptr;
        ASSERT_TRUE(player->playUntil([&] {
            for (auto& enemy : run.allAlivesInGameEnemyList())
                if (enemy->isTargeted) chosen = &*enemy;
            return chosen;
        }));
        EXPECT_EQ(int(chosen->pos), place);
        chosen->updateCurrentHp(-chosen->currentHp()); // he need not find a block for it
    }
    ASSERT_TRUE(player->playUntil([&] { return free() == "234"; })) << free();
    world.run(3);
    shot("others");
    ASSERT_TRUE(reaches("5.10.1")) << "the finger shows him whose skill to use";
    world.run(3);
    EXPECT_EQ(free(), "1");
    EXPECT_GT(run.inGameHeroList.back()->activeSkill_Current_CD, 900);
    EXPECT_TRUE(player->playUntil([&] { return free().empty(); })) << "nothing else is left to do";
}

TEST_F(StoryTest, TheProfileCannotBeSkipped) {
    begin();
    enter("Tuto_MapScene", "4.1");
    // Waits up to ten seconds, then one more so that the screen can settle; the answer is that of
    // the first wait.
    auto shows = [&](const char* screen) {
        bool there = world.runUntil([&] { return world.shows(screen); }, 10);
        world.run(1);
        return there;
    };
    ASSERT_TRUE(shows("CreateUserLayer"));
    // Called directly, so the test doesn't depend on whether the button can be reached behind the
    // profile.
    world.root().componentBelow<Tuto_MapSceneController>()->onSkipBtnClick();
    ASSERT_TRUE(shows("ChooseStartHeroLayer"));
    world.tap("ChooseStartHeroLayer/okButton");
    EXPECT_TRUE(shows("CreateUserLayer"));
}

// The map between two battles knows which comes next, and finds its own phase again after the latter was won.
TEST_F(StoryTest, TheMapLeadsFromBattleToBattle) {
    struct {
        // Where key is left out, -1, -1 stands for a board without a key; among these just 5.8 has
        // one, on 5|1.
        const char *won, *next;
        IntVector2 key{-1, -1};
    } const cases[] = {{"5.4.2", "5.5"}, {"5.5.4", "5.8", {5, 1}}, {"4.0", "4.0"}};
    begin();
    for (auto& [won, next, key] : cases) {
        SCOPED_TRACE(won);
        enter("Tuto_GameScene", won);
        ASSERT_TRUE(hisTurn());
        // Brings all of them to 0; the battle is decided when the turn ends, so endTurn() has to
        // follow.
        for (auto& enemy : lesson()->inGameData.inGameEnemyList) enemy->updateCurrentHp(-enemy->currentHp());
        endTurn();
        auto map = [&] { return world.root().componentBelow<Tuto_MapSceneController>(); };
        ASSERT_TRUE(player->playUntil([&] { return map() && map()->mapCamera->takesTouches; }));
        // The map still carries the phase of the battle won; goBattle() is what moves it on.
        EXPECT_EQ(phase(), won);
        map()->goBattle();
        ASSERT_TRUE(hisTurn());
        EXPECT_EQ(phase(), next);
        EXPECT_EQ(lesson()->board().keyCoor(), key);
    }
}

TEST_F(StoryTest, WhoeverComesToTheOutpostIsCalledToTheOthers) {
    begin();
    enter("Tuto_MapScene", "5.10.1");
    auto* map = world.root().componentBelow<Tuto_MapSceneController>();
    for (int district : {6, 10, 14, 18}) {
        map->onDistrictNodeBtnClick(*map->districtNode(district));
        ASSERT_TRUE(world.runUntil([&] { return !map->isMoving(); }, 5));
        EXPECT_EQ(world.text("MapFloatingText"), "Coin: +20");
    }
    EXPECT_TRUE(player->playUntil([&] { return world.root().componentBelow<LobbyScene>(); }));
}

TEST_F(StoryTest, WithoutAStoryThePlayerWalksToTheGateByHimself) {
    begin();
    // Nobody plays here: the test clicks the districts itself, and world.runUntil() at the end
    // shows that the lobby comes without a finger to follow.
    Tuto_Data::setPhase("5.10.1");
    Loading::LoadScene("Tuto_MapScene");
    world.runUntil([&] { return !Loading::IsActive(); }, 10);
    auto* map = world.root().componentBelow<Tuto_MapSceneController>();
    ASSERT_TRUE(map && map->mapCamera->takesTouches);
    for (int district : {6, 7, 8}) {
        map->onDistrictNodeBtnClick(*map->districtNode(district));
        ASSERT_TRUE(world.runUntil([&] { return !map->isMoving(); }, 5));
    }
    EXPECT_TRUE(world.runUntil([&] { return world.root().componentBelow<LobbyScene>(); }, 20));
}

TEST_F(StoryTest, ABossIsIntroduced) {
    // A copy, so that the changed exploration doesn't reach the shared list.
    auto map = std::make_shared<Map>(*LocalSettingData::current()->mapList.find(1));
    map->exploration = 40;
    auto& popup = PopupZManager::Create<Tuto_BossInfoPopupController>("TutoBossInfoPopup");
    popup.map = map;
    PopupZManager::ShowPopUp(&popup, false);
    world.run(0.5);
    shot("boss");
    EXPECT_EQ(popup.missionLabel->text(), localised(map->name));
    EXPECT_NE(popup.exploreLabel->text().find("40"), std::string::npos);

    auto& progress = world.service<Templates>().create("TutorialProgress", UIRoot::GetInstance().scene());
    // The label is built under the old phase and has to follow the change within one step.
    world.step();
    Tuto_Data::setPhase("4.1");
    world.step();
    EXPECT_TRUE(progress.componentBelow<Label>()->text().ends_with("Tuto Phase : 4.1"))
        << progress.componentBelow<Label>()->text();
}

TEST_F(NewDeviceTest, LeadsFromTheTitleThroughStoryAndTourToBothStars) {
    startGame(enterTitle);
    world->provide<Tutorial>(std::make_unique<TutorialStory>());
    ASSERT_TRUE(says("gameStartButton"));
    world->tap("gameStartButton");
    // The sink below borrows this text, so the old sink is put back before the test ends.
    std::string missing;
    auto log = setLogSink([&missing](LogLevel, std::string_view text) {
        if (text.ends_with("which isn't here")) missing += text;
    });
    FingerPlayer player(*world);
    player.before = [this](auto&) { // all pictures are looked for, as if they were seen
        for (auto* panel : world->root().componentsBelow<Panel>())
            if (panel->active()) panel->geometry();
    };
    auto& scenes = world->service<Scenes>();
    // Stops at the change of scene, not at home: the files are counted below before the lobby can
    // fetch more.
    EXPECT_TRUE(player.playUntil([&] { return scenes.current() == "LobbyScene"; })) << player.doing;
    std::string fetched;
    // Names follow the order of the map, each with a blank behind it, hence the one at the end of
    // the expected text.
    for (auto& [bundle, file] : InfoController::GetInstance().getInstanceInfo<ABFileNames>()->bundleNameToHash)
        if (DownloadController::checkFilesExistsAndVerify(DownloadController::Asset_Bundle, file, false))
            fetched += bundle + " ";
    EXPECT_EQ(fetched, "figures planets tfp ") << "whoever first comes home has waited for no more";
    EXPECT_TRUE(player.playUntil([&] { return world->shows("LobbyLayer") && !Loading::IsActive(); })) << player.doing;
    EXPECT_TRUE(player.playUntil([&] { return world->shows("HeroOptionPopup"); })) << player.doing;
    setLogSink(log);
    EXPECT_EQ(missing, "");

    player.before = [](auto&) {};
    // Called again and again as the condition, it also strikes down whoever is alive. Outside a
    // battle there is no run, and it just answers.
    auto learnt = [] { // his missions are won as soon as they begin
        if (auto& run = BattleScene::GetInstance().run)
            for (auto& enemy : run->allAlivesInGameEnemyList()) enemy->updateCurrentHp(-enemy->currentHp());
        return Extraction::lesson() == Extraction::Lesson::Done;
    };
    EXPECT_TRUE(player.playUntil(learnt, 1200)) << player.doing;
    EXPECT_TRUE(Tuto_Data::current()->IsFinishedAllTutor());
}
