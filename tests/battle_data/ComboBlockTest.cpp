/*
 * Checks the figures kept for each cleared block of dice, and the functions that compare, group
 * and search whole lists of blocks. A block is made of its combo number, its element and the
 * number of elements on each of its dice; size, multipliers and counts follow from these.
 */
#include "game/battle/data/ComboBlock.h"

#include <gtest/gtest.h>

namespace {
ComboBlock::List blocks(std::initializer_list<int> sizes, int elementCount = 1) {
    ComboBlock::List list;
    // The combo number is taken from the list before the block is added, so it counts from 1.
    for (int size : sizes)
        list.emplace_back(static_cast<int>(list.size()) + 1, Element::Fire, std::vector<int>(size, elementCount));
    return list;
}
} // namespace

TEST(ComboBlock, MultipliersGrowWithSizeAndCombo) {
    ComboBlock block(3, Element::Water, std::vector<int>{1, 2, 3, 1, 2});
    EXPECT_FLOAT_EQ(block.blockMultiplier, 0.5f);
    EXPECT_FLOAT_EQ(block.comboMultiplier, 0.3f);
    // One block has two dice with one element, two with two and one with three; the pair doubles
    // that.
    EXPECT_EQ(ComboBlock::getDiceClearedCount({block, block}), (std::array{4, 4, 2}));
}

TEST(ComboBlock, TheBetterTurn) {
    auto better = [](std::initializer_list<int> a, std::initializer_list<int> b) {
        auto first = blocks(a), second = blocks(b);
        // The result refers to one of the two arguments, so its address tells which turn won.
        return &ComboBlock::compareComboBlockList(first, second) == &first ? 'a' : 'b';
    };
    // The largest block decides first, so a 6 beats three of 5. Between equal ones the rest
    // decides: 4 and 4 beat 4 and 3, and one more block beats none.
    EXPECT_EQ(better({4, 5, 3}, {5, 4, 4}), 'b');
    EXPECT_EQ(better({3, 6}, {5, 5, 5}), 'a');
    EXPECT_EQ(better({5, 3}, {5, 3, 3}), 'b');
    EXPECT_EQ(better({4}, {4}), 'b') << "the later of two equal turns";
}

TEST(ComboBlock, GroupsBySizeLeaveTheBlocksAlone) {
    auto list = blocks({4, 3, 4}, 2);
    auto groups = ComboBlock::getComboBlockDict(list);
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(groups[0].first.blockSize, 3);
    EXPECT_EQ(groups[1].second, 2);
    // A group holds a merged copy: two blocks of 4 dice with two elements each give 8.
    EXPECT_EQ(groups[1].first.countOfTwoElementDice, 8);
    EXPECT_EQ(list[0].countOfTwoElementDice, 4);
    EXPECT_EQ(list[1].blockSize, 3);
}

TEST(ComboBlock, WhatSkillConditionsAsk) {
    ComboBlock mixed(1, Element::Fire, std::vector<int>{1, 3, 3}), threes(2, Element::Wood, std::vector<int>{3, 3, 3});
    EXPECT_EQ(ComboBlock_Extension::filterByDiceElementCount({mixed, threes}, 5).size(), 1u);
    EXPECT_EQ(ComboBlock_Extension::getEachBlockDiceElementCount({mixed, threes}, 3), (std::vector{2, 3}));
    // A block without such dice adds no 0 to the result, so positions don't match those of the
    // blocks.
    EXPECT_EQ(ComboBlock_Extension::getEachBlockDiceElementCount({mixed, threes}, 1), (std::vector{1}));
    ComboBlock::List found;
    // The types are searched in this order, and Water is missing, so Wood is never reached.
    const Element::Type types[] = {Element::Fire, Element::Water, Element::Wood};
    EXPECT_FALSE(ComboBlock_Extension::checkByDiceElementType({mixed, threes}, found, types));
    EXPECT_EQ(found.size(), 1u) << "what was found before the missing type stays";
}
