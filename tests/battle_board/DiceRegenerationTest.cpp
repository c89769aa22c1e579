/*
 * Checks how a board gets its dice, be it at random, from a snapshot, from presets or from the
 * layout of a trap stage, and how refills add to it. A new start replaces the board but keeps the
 * run, so the random state, the turn and the chest flag carry over within a test. Removal frees
 * cells and spawnDices refills them; its argument is the quota for new blocks, and 0 allows none.
 * Fixed seeds make the random cases repeatable.
 */
#include "BoardFixture.h"

namespace {
// Only upper faces and cells that share an edge count. A free cell or one beyond the border has no
// die, hence the null check.
bool touchesItsLike(const DiceController& board, const Dice& dice) {
    return std::ranges::any_of(Direction::sides, [&](Direction side) {
        auto* neighbour = board.getTakenDice(dice.coordinate + side.vector());
        return neighbour && neighbour->diceTopFaceElementType() == dice.diceTopFaceElementType();
    });
}
} // namespace

struct Regeneration : BoardTest {
    std::vector<int> start(DiceController::DiceSettings settings, bool chest = false, const SavedBoard& saved = {},
                           bool resuming = false, IntVector2 key = {3, 3},
                           std::map<IntVector2, DicePreset> presets = {}) {
        // Two corners are cut out of the 7 by 7 zone, which leaves 47 cells.
        board = std::make_unique<DiceController>(run, IntRect{0, 0, 7, 7, {{0, 0}, {6, 6}}}, settings);
        return board->spawnInitialDices(saved, chest, key, resuming, presets);
    }
    long count(Element::Type top) const {
        return std::ranges::count(board->activeDices(), top, &Dice::diceTopFaceElementType);
    }
};

TEST_F(Regeneration, TheFirstBoardIsFullAndWithoutNeighboursAlike) {
    for (int seed = 0; seed < 50; ++seed) {
        run.random = Random(seed);
        start({30, 4, 2});
        EXPECT_GE(board->activeDices().size(), 27u) << "an element that fits nowhere leaves its place free";
        EXPECT_LE(board->activeDices().size(), 30u);
        long elements[4]{};
        for (auto& dice : board->activeDices()) {
            ++elements[dice.getNumOfElementOfDice()];
            EXPECT_FALSE(touchesItsLike(*board, dice)) << seed;
            EXPECT_NE(dice.coordinate, IntVector2(0, 0));
            EXPECT_EQ(board->getTakenDice(dice.coordinate), &dice);
        }
        // The second and third settings are the numbers of dice with two and with three elements.
        EXPECT_EQ(elements[2], 4);
        EXPECT_EQ(elements[3], 2);
    }
}

TEST_F(Regeneration, OnlyTheQuotaBringsNewBlocks) {
    int blocks = 0;
    for (int seed = 0; seed < 200; ++seed) {
        run.random = Random(seed);
        start({40, 0, 0});
        std::vector<int> half;
        for (auto& dice : board->activeDices().first(20)) half.push_back(dice.id);
        board->removeDices(half);
        // Odd seeds refill with a quota, even ones without. A single refill may bring no block, so
        // the 100 odd seeds are judged by their sum.
        board->spawnDices(seed % 2 ? 21 : 0);
        int found = static_cast<int>(comboSizes().size());
        if (seed % 2)
            blocks += found;
        else
            EXPECT_EQ(found, 0);
    }
    EXPECT_GT(blocks, 20);
}

TEST_F(Regeneration, AnOwedChestWaitsForAPlace) {
    start({30, 0, 0}, true);
    EXPECT_EQ(count(Element::Chest), 1);
    // at needs a die in its cell, so whether the cell is free is asked first.
    EXPECT_TRUE(board->checkIfGridFree({3, 3}) || at(3, 3).diceTopFaceElementType() != Element::Chest);

    // Only the key cell is free: the chest comes with the next refill that has another one.
    auto full = boardFrom("FWFWFWF\nWFWFWFW\nFWFWFWF\nWFW.WFW\nFWFWFWF\nWFWFWFW\nFWFWFWF");
    start({47, 0, 0}, true, full, true);
    board->spawnDices(21);
    EXPECT_EQ(count(Element::Chest), 0);
    // Clearing (6, 0) frees a cell besides the key cell, and the owed chest must land exactly
    // there.
    const int corner[]{at(6, 0).id};
    board->removeDices(corner);
    board->spawnDices(21);
    EXPECT_EQ(at(6, 0).diceTopFaceElementType(), Element::Chest);
    board->spawnDices(21);
    EXPECT_EQ(count(Element::Chest), 1);
}

TEST_F(Regeneration, TheNextBattleTakesTheBoardOver) {
    start({30, 2, 1}, true);
    // The snapshot for resuming has an entry for each of the 47 cells, free ones too, though no
    // more than 30 dice lie on them.
    auto saved = board->getCurrentGridInfoDict(false), next = board->getCurrentGridInfoDict(true);
    EXPECT_EQ(saved.size(), 47u);
    // These are copies, because the next start destroys the board they come from.
    std::vector<Dice> before(board->activeDices().begin(), board->activeDices().end());

    start({30, 2, 1}, true, saved, true);
    ASSERT_EQ(board->activeDices().size(), before.size()) << "a resumed battle has exactly its saved board";
    for (auto& dice : before) {
        EXPECT_EQ(board->getTakenDice(dice.coordinate)->facesElement, dice.facesElement);
        EXPECT_EQ(board->getTakenDice(dice.coordinate)->orientation, dice.orientation);
    }
    start({30, 2, 1}, true, next);
    EXPECT_EQ(board->activeDices().size(), 30u);
    EXPECT_EQ(count(Element::Chest), 1) << "the old one stayed behind, a new one came";

    // The dice taken over and a new chest would make 30, one more than this battle wants.
    start({29, 2, 1}, true, next);
    EXPECT_EQ(board->activeDices().size(), 29u);
    EXPECT_EQ(count(Element::Chest), 1) << "one die made room";
}

TEST_F(Regeneration, TrapStagesHaveFixedFirstBoards) {
    for (int stage : {2, 3}) {
        // Without an entry the list would be empty from the start, and the check for stage 3 would
        // prove nothing.
        run.trapTriggeredEffectList.resize(1);
        run.trapTriggeredEffectList[0].type = TrapType::DiceSeal;
        board = std::make_unique<DiceController>(run, IntRect{0, 0, 7, 7, {}}, DiceController::DiceSettings{23, 0, 0});
        board->generateTrapStageGridInfoMap(stage, 2);
        EXPECT_EQ(run.trapTriggeredEffectList.empty(), stage == 3);
        if (stage == 3) continue;
        board->spawnDices(0);
        EXPECT_EQ(board->activeDices().size(), 23u);
        EXPECT_EQ(count(Element::Wood), 6);
        EXPECT_EQ(at(6, 5).facesElement, DiceFaces(Element::Heart));
    }
}

TEST_F(Regeneration, PresetsAreTheWholeFirstBoard) {
    std::map<IntVector2, DicePreset> presets{
        {{1, 1}, DicePreset::Wind_Earth}, {{2, 1}, DicePreset::Chest}, {{4, 4}, static_cast<DicePreset>(7)}};
    run.currentTurn = 1;
    // The presets win over the saved row of fire, and the value 7 yields no die, so three presets
    // make two dice.
    start({30, 0, 0}, true, boardFrom("FFF"), false, {3, 3}, presets);
    EXPECT_EQ(board->activeDices().size(), 2u);
    EXPECT_EQ(at(1, 1).facesElement, DiceFaces(Element::Wood, Element::Thunder, Element::Thunder));
    board->spawnDices(21);
    EXPECT_EQ(count(Element::Chest), 1) << "the preset chest is the battle's only one";

    auto saved = board->getCurrentGridInfoDict(false);
    start({30, 0, 0}, true, saved, true, {3, 3}, presets);
    EXPECT_EQ(board->activeDices().size(), 30u) << "resuming in turn 1 doesn't start over";

    // Once the chest has been opened, its preset is passed over, and here nothing else is left to
    // place.
    run.isChestOpened = true;
    start({30, 0, 0}, false, {}, false, {3, 3}, {{{2, 1}, DicePreset::Chest}});
    EXPECT_TRUE(board->activeDices().empty());
}
