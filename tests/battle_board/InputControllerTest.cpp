/*
 * Simulates finger drags on small boards and checks where the indicator goes, which dice roll with
 * it, and when the move phase starts and ends. A test lays its board with play(), which also binds
 * the controller to board, traps and phase, and then feeds it points with drag(). The counts in
 * phase and poisoned go on through a whole test, even over a second play().
 */
#include "game/battle/board/InputController.h"
#include "BoardFixture.h"
#include "engine/scene/World.h"

struct BoardTouch : BoardTest {
    struct MovePhase : IGameStateInput {
        int starts = 0, ends = 0;
        void inputStart() override { ++starts; }
        void inputEnd() override { ++ends; }
        // Derived from the two counts, so a phase that has ended can start again.
        bool inputStarted() const override { return starts > ends; }
    } phase;
    World world;
    InputController& input = world.root().addChild("Input").add<InputController>();
    std::unique_ptr<TrapController> traps;
    int poisoned = 0;

    void play(std::string_view rows) {
        lay(rows);
        traps = std::make_unique<TrapController>(run, *board);
        input.init(*board, *traps);
        input.enableInput(true, &phase);
        input.dicePoisoned.set([this](auto&) { ++poisoned; });
    }
    void drag(std::initializer_list<glm::vec2> points) { // a frame between two of them
        for (auto point : points) {
            // A drag goes on with a finger that is still down, so a test may let time pass between
            // two calls. Only stopTouching() makes the next point a new touch.
            if (input.touching())
                input.touchMoving(point);
            else
                input.startTouching(point);
            world.step();
        }
    }
};

TEST_F(BoardTouch, AQuickDragTakesEveryStepOnItsWay) {
    play(R"(......
            .WWW..
            F.....)");
    drag({{0, 0}, {4.2f, 0}, {4, 2.1f}});
    EXPECT_EQ(input.indicator().coordinate, IntVector2(4, 2));
    auto& dice = at(4, 2);
    // The orientation tells which way the die came: four rolls for x 0 to 4, then two for z 0 to
    // 2, though only two points were given after the touch. A die set down at its goal would miss
    // these turns.
    EXPECT_EQ(dice.orientation, DiceOrientation()
                                    .rolled(Direction::right)
                                    .rolled(Direction::right)
                                    .rolled(Direction::right)
                                    .rolled(Direction::right)
                                    .rolled(Direction::front)
                                    .rolled(Direction::front));
    EXPECT_EQ(phase.starts, 1);
}

TEST_F(BoardTouch, ADieFollowsAroundObstaclesAndNeverTrembles) {
    play(R"(...
            .W.
            F..)");
    drag({{0, 0}, {1, 0}, {1, 0.9f}});
    EXPECT_EQ(input.indicator().coordinate, IntVector2(1, 0)) << "the way is closed";
    drag({{1.7f, 1.2f}});
    EXPECT_EQ(input.indicator().coordinate, IntVector2(2, 1)) << "around the corner";
    // The points lie on both sides of 1.5, the border between columns 1 and 2. Plain rounding
    // would send the die to and fro, so the cell it holds must win until the finger is clearly
    // past the border.
    for (float shake : {1.46f, 1.54f, 1.47f, 1.53f}) {
        drag({{shake, 2}});
        EXPECT_EQ(input.indicator().coordinate, IntVector2(2, 2)) << shake;
    }
}

TEST_F(BoardTouch, AnEmptyIndicatorCatchesTheDieItSlidesOnto) {
    run.zoneTrapList[{1, 0}] = {ZoneTrap()};
    run.zoneTrapList[{1, 0}][0].trap_type = TrapType::Poison;
    // Poison is kept by the leader's team, so the run needs a leader with a team before a trap can
    // catch anything.
    auto hero = std::make_shared<InGame_Hero>();
    hero->team = std::make_shared<InGame_Team>();
    hero->pos = InGame_Character::Hero_Pos::Leader;
    run.inGameHeroList = {hero};
    play(".F..");
    drag({{1, 0}, {1.1f, 0}, {0.9f, 0.1f}});
    EXPECT_EQ(poisoned, 0) << "touching and resting test no trap";
    input.stopTouching();
    // The finger now starts on an empty cell and brings the indicator to the die at 1, 0, which
    // lies on the trap.
    drag({{0, 0}, {1, 0}});
    EXPECT_EQ(poisoned, 1);
    EXPECT_EQ(phase.starts, 0) << "nothing has rolled yet";
    drag({{2, 0}, {2.1f, 0}});
    EXPECT_EQ(poisoned, 1);
    EXPECT_EQ(phase.starts, 1);
}

TEST_F(BoardTouch, LettingGoForTwoSecondsEndsTheMove) {
    play("F..");
    drag({{0, 0}, {1, 0}});
    input.stopTouching();
    // The new touch comes 0.1 seconds before the limit and drops the wait, so even five more
    // seconds with the finger down end nothing.
    world.run(1.9);
    drag({{1, 0}, {2, 0}});
    world.run(5);
    EXPECT_EQ(phase.ends, 0) << "the player went on";
    input.stopTouching();
    world.clock.scale = 0; // the battle's speed doesn't matter
    world.run(2.1);
    EXPECT_EQ(phase.ends, 1);
    EXPECT_EQ(phase.starts, 1);
}

TEST_F(BoardTouch, ASealedDieStaysAndStartsNothingWhileOthersCanRoll) {
    play("F.W");
    board->trap_DiceSeal(at(0, 0).id);
    drag({{0, 0}, {1, 0}});
    EXPECT_EQ(input.indicator().coordinate, IntVector2(1, 0));
    EXPECT_TRUE(board->getTakenDice({0, 0}));
    EXPECT_EQ(phase.starts, 0);
    // Without the W no die can roll, so here the moving indicator alone has to start the phase.
    play("F..");
    board->trap_DiceSeal(at(0, 0).id);
    drag({{0, 0}, {1, 0}});
    EXPECT_EQ(phase.starts, 1) << "else the turn could never end";
}

TEST_F(BoardTouch, WithoutAMovePhaseDiceRollFreely) {
    play("F..");
    // This replaces the phase that play() has set with none.
    input.enableInput(true);
    drag({{0, 0}, {1, 0}});
    EXPECT_TRUE(board->getTakenDice({1, 0}));
    input.enableInput(false);
    EXPECT_FALSE(input.touching());
    drag({{1, 0}, {2, 0}});
    EXPECT_TRUE(board->getTakenDice({1, 0}));
}

TEST_F(BoardTouch, WhoHesitatesInALessonIsShownAMatch) {
    input.matchDiceHelp = true;
    play(R"(F.O.F
            .....
            .W..F)");
    drag({{0, 2}});
    // Each move starts the wait anew: the 2 seconds at 0, 2 don't count at 0, 1, where the help
    // comes between 2.9 and 3.1 seconds.
    world.run(2);
    EXPECT_EQ(input.match(), 0);
    drag({{0, 1}});
    world.run(2.9);
    EXPECT_EQ(input.match(), 0) << "no longer, and no sooner";
    world.run(0.2);
    EXPECT_EQ(input.match(), at(4, 0).id);
    input.stopTouching();
    EXPECT_EQ(input.match(), 0);

    play(R"(..F
            O..
            FO.)");
    // The held die is shut in by the O at 0, 1 and the O at 1, 0.
    drag({{0, 0}});
    world.run(4);
    EXPECT_EQ(input.match(), 0) << "there is no way to it";
}
