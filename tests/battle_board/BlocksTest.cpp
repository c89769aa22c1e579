/*
 * Lays out small boards as text and checks which dice join into blocks, how steps and removals
 * change the blocks, and in which order they are listed. Each test calls lay first, which also
 * marks the blocks, then acts on the board and reads what became of it. The last row of the text
 * is z = 0, so a step to the front leads up the drawing.
 */
#include "BoardFixture.h"

using Blocks = BoardTest;

TEST_F(Blocks, JoinThroughEdgesOnly) {
    lay(R"(F.F
           FF.
           ..F)");
    // The dice at (0, 2), (0, 1) and (1, 1) share edges; (2, 0) and (2, 2) touch (1, 1) only by a
    // corner.
    EXPECT_EQ(comboSizes(), std::vector{3});
    EXPECT_FALSE(board->isShaking(at(2, 2)));
    EXPECT_FALSE(board->isShaking(at(2, 0)));
}

TEST_F(Blocks, SealedDiceEndABlock) {
    lay("FFFFF");
    board->trap_DiceSeal(at(2, 0).id);
    EXPECT_TRUE(comboSizes().empty());
    // The cell (2, 1) is free, so only the seal can refuse this step.
    EXPECT_FALSE(move(2, 0, {Direction::front}));
}

TEST_F(Blocks, AStepIntoAnythingButAFreeCellChangesNothing) {
    lay("FW");
    EXPECT_FALSE(move(0, 0, {Direction::right}));
    EXPECT_FALSE(move(0, 0, {Direction::left}));
    EXPECT_FALSE(move(0, 0, {Direction::none}));
    EXPECT_EQ(at(0, 0).orientation, DiceOrientation());
}

TEST_F(Blocks, LeavingABlockBreaksItAndJoiningOneRenewsIt) {
    lay(R"(FFF
           ...
           WWW)");
    EXPECT_EQ(comboSizes(), (std::vector{3, 3}));
    move(0, 2, {Direction::front});
    EXPECT_EQ(comboSizes(), std::vector{3}) << "two are no block";
    EXPECT_FALSE(board->isShaking(at(1, 2)));
    move(0, 3, {Direction::back});
    EXPECT_EQ(comboSizes(), (std::vector{3, 3}));
    EXPECT_EQ(board->getComboList()[0][0], at(0, 2).id) << "the newest block comes first";
}

TEST_F(Blocks, TheChestOpensOnItsKeyCellBeforeAllBlocks) {
    lay(R"(C..
           WWW)",
        {1, 1});
    EXPECT_EQ(comboSizes(), std::vector{3});
    move(0, 1, {Direction::right});
    EXPECT_TRUE(board->isShaking(at(1, 1)));
    EXPECT_EQ(comboSizes(), (std::vector{1, 3}));
}

TEST_F(Blocks, RemovedDiceFreeTheirCells) {
    lay("FFFW");
    int water = at(3, 0).id;
    auto cleared = board->removeDices(board->getComboList().at(0));
    EXPECT_EQ(cleared.size(), 3u);
    EXPECT_TRUE(board->checkIfGridFree({1, 0}));
    EXPECT_EQ(at(3, 0).id, water);
    EXPECT_TRUE(board->moveDice(water, Direction::left));
}

TEST_F(Blocks, TheBlockWhoseLastDieCameLaterClearsFirst) {
    lay(R"(...W
           ...W
           ...W
           .......
           FFFFFFF)");
    // Dice come column by column: the water is complete at x = 3, the fire only at x = 6.
    EXPECT_EQ(comboSizes(), (std::vector{7, 3}));

    // A restart keeps the order in which the dice came, wherever they have rolled to since.
    move(6, 0, {Direction::front, Direction::front, Direction::left, Direction::left});
    // The last fire die now stands at (4, 2). Ordered by cell it would come before (5, 0), so the
    // comparison index by index notices a snapshot that loses the order.
    auto saved = board->getCurrentGridInfoDict(false);
    DiceController resumed(run, board->activeZone(), {34, 0, 0});
    resumed.spawnInitialDices(saved, false, {-1, -1}, true, {});
    ASSERT_EQ(resumed.activeDices().size(), board->activeDices().size());
    for (std::size_t i = 0; i < resumed.activeDices().size(); ++i)
        EXPECT_EQ(resumed.activeDices()[i].coordinate, board->activeDices()[i].coordinate);
}
