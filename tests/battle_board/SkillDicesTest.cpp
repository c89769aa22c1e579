/*
 * Checks the board calls behind active skills and traps: changing, destroying, counting and
 * sealing dice. Each test lays a row or two, makes a call and then looks at the returned ids, the
 * faces or the combos. Many calls draw dice or faces at random, so the tests check numbers and
 * kinds rather than places.
 */
#include "BoardFixture.h"

struct SkillDices : BoardTest {
    long count(Element::Type top) const {
        return std::ranges::count(board->activeDices(), top, &Dice::diceTopFaceElementType);
    }
    // The die need not be sealed: trap_releaseDice writes the faces it is given either way.
    void give(int x, int z, DiceFaces faces) { // by way of a released seal
        board->trap_releaseDice(at(x, z).id, faces);
    }
};

TEST_F(SkillDices, ChangesWhatMatches) {
    lay(R"(FFWWHC
           FTTTTT)");
    // Five dice show Fire or Water and fromCount is 4, so one of them stays as it is.
    EXPECT_EQ(board
                  ->activeSkill_changeDices({.fromNumOfElementType = 1,
                                             .fromElementList = {Element::Fire, Element::Water},
                                             .fromCount = 4,
                                             .toNumOfElementType = 1,
                                             .toElementList = {Element::Wood}})
                  .size(),
              4u);
    EXPECT_EQ(count(Element::Wood), 4);
    EXPECT_EQ(board->activeSkill_changeDices({}).size(), 11u) << "any die but the chest";
    EXPECT_EQ(count(Element::Chest), 1);
    // The new faces are drawn at random, and a single round could miss a stray die with three
    // elements.
    for (int i = 0; i < 20; ++i) {
        board->activeSkill_changeDices(
            {.fromTwoOfElementType = true, .fromThreeOfElementType = true, .toTwoOfElementType = true});
        EXPECT_TRUE(std::ranges::none_of(board->activeDices(), [](auto& d) { return d.getNumOfElementOfDice() == 3; }));
    }
    board->activeSkill_changeDices(
        {.fromTwoOfElementType = true, .fromThreeOfElementType = true, .toNumOfElementType = 3});
    EXPECT_EQ(std::ranges::count(board->activeDices(), 3, &Dice::getNumOfElementOfDice), 11);
}

TEST_F(SkillDices, IceAndBlackBlocksStayAfterTheyWerePicked) {
    lay("FWT");
    board->trap_DiceSeal(at(0, 0).id);
    board->trap_ChangeDiceElement(at(1, 0).id, Element::BlackBlock);
    // All three are asked for, but the result names only the die that did change.
    EXPECT_EQ(board->activeSkill_changeDices({.fromCount = 3}), std::vector{at(2, 0).id});
}

TEST_F(SkillDices, DestroysWhatMatchesButNeverTheWholeBoard) {
    lay("FFWWC");
    EXPECT_EQ(board->activeSkill_destroyDices({true, 0, Element::Fire, 1}).size(), 1u);
    // The -1 sets no limit. F, W, W and C are left on the board, and three of them have one
    // element.
    DiceDestroy ones{false, 1, {}, -1};
    EXPECT_EQ(board->activeSkill_getDestroyDicesCount(ones, false, false), 3) << "a chest has no elements";
    lay("FWWT");
    // All four dice match, yet one has to stay. The second call finds only that one and leaves it.
    EXPECT_EQ(board->activeSkill_destroyDices(ones).size(), 3u);
    EXPECT_EQ(board->activeDices().size(), 1u);
    EXPECT_TRUE(board->activeSkill_destroyDices(ones).empty());

    lay("FW");
    // Water on two faces counts once, so this die has two elements.
    give(0, 0, {Element::Fire, Element::Water, Element::Water});
    board->trap_DiceSeal(at(0, 0).id);
    // This board is filled from the grid info of the first, so the true faces of a frozen die must
    // be part of what getCurrentGridInfoDict() gives out.
    DiceController resumed(run, board->activeZone(), {34, 0, 0});
    resumed.spawnInitialDices(board->getCurrentGridInfoDict(false), false, {-1, -1}, true, {});
    for (auto* each : {&resumed, board.get()})
        EXPECT_EQ(each->getTakenDice({0, 0})->getNumOfElementOfDice(), 2) << "it keeps them under the ice";

    lay("FW");
    give(0, 0, {Element::Fire, Element::Water, Element::Water});
    DiceDestroy twos{false, 2, {}, -1};
    // The last two arguments let dice with two and with three elements count. The first is off
    // here, so the only match is left out.
    EXPECT_EQ(board->activeSkill_getDestroyDicesCount(twos, false, true), 0);
    EXPECT_EQ(board->activeSkill_destroyDices(twos).size(), 1u) << "it doesn't ask for the switches";

    lay("FWC");
    EXPECT_EQ(board->activeSkill_resetAllDices().size(), 2u);
    EXPECT_EQ(count(Element::Chest), 1);
}

TEST_F(SkillDices, ASkillIsReadyWhenOneOfItsElementsShows) {
    lay("FF");
    const Element::Type elements[]{Element::Water, Element::Fire};
    // Dice that show any of the elements are added up: two F make 2 but not 3, and no Water is
    // needed.
    EXPECT_TRUE(board->activSkillReady_checkDiceCount(elements, 2, false, false));
    EXPECT_FALSE(board->activSkillReady_checkDiceCount(elements, 3, false, false));
    // Without elements a skill is never ready, even if it needs 0 dice.
    EXPECT_FALSE(board->activSkillReady_checkDiceCount({}, 0, false, false));
    // This die has three elements and counts only with the last switch on. Without it the other F
    // is alone, and 1 is less than 2.
    give(0, 0, {Element::Fire, Element::Water, Element::Wood});
    EXPECT_FALSE(board->activSkillReady_checkDiceCount(elements, 2, true, false));
    EXPECT_TRUE(board->activSkillReady_checkDiceCount(elements, 2, false, true));
}

TEST_F(SkillDices, TrapsRenewTheBlocksAround) {
    lay("HHFWWWW");
    board->trap_ChangeDiceElement(at(2, 0).id, Element::Heart);
    EXPECT_EQ(comboSizes(), (std::vector{3, 4})) << "the heart block is the newest";
    // The faces are copied before the seal covers them, since the caller has to hand them back on
    // release. Ice at x 4 parts WWWW into one and two, too few for a block.
    DiceFaces water = at(4, 0).facesElement;
    board->trap_DiceSeal(at(4, 0).id);
    EXPECT_EQ(comboSizes(), std::vector{3});
    board->trap_releaseDice(at(4, 0).id, water);
    EXPECT_EQ(at(4, 0).facesElement, water);
    EXPECT_EQ(comboSizes(), std::vector{3}) << "a release marks nothing by itself";
}
