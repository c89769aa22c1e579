#pragma once
#include "game/model/Element.h"

#include <array>
#include <span>
#include <utility>
#include <vector>

// A cleared block: three or more dice that touched each other with equal top faces.
struct ComboBlock {
    static constexpr int blockSizeThreshold = 3; // fewer dice are no block

    int combo = 0; // its place in the turn's clearing order, from 1
    int blockSize = 0;
    Element::Type type{};
    float blockMultiplier = 0; // grows with the dice beyond the third
    float comboMultiplier = 0; // grows with the blocks before it in the turn
    int countOfOneElementDice = 0, countOfTwoElementDice = 0, countOfThreeElementDice = 0;
    FIELDS(ComboBlock, NoFields, combo, blockSize, type, blockMultiplier, comboMultiplier, countOfOneElementDice,
           countOfTwoElementDice, countOfThreeElementDice)

    ComboBlock() = default;
    // elementCounts: how many elements each die carries
    ComboBlock(int combo, Element::Type type, std::span<const int> elementCounts);

    // How many of its dice carry so many elements. 1 and 2 mean themselves, every other count three.
    int diceWith(int elementCount) const;

    using List = std::vector<ComboBlock>;
    static void sortComboBlockList(List& list, bool desc); // by size, equal sizes in their old order
    // The better of two turns: the larger block at the first difference, else more blocks, else b.
    static const List& compareComboBlockList(const List& a, const List& b);
    // Cleared dice with one, two and three elements
    static std::array<int, 3> getDiceClearedCount(const List& list);
    // For each size, smallest first: a copy of its first block with the two- and three-element dice of all blocks of
    // that size, and their number
    static std::vector<std::pair<ComboBlock, int>> getComboBlockDict(const List& list);
};

// What skill conditions ask about a turn's blocks.
namespace ComboBlock_Extension {
// Blocks all of whose dice carry so many elements
ComboBlock::List filterByDiceElementCount(const ComboBlock::List& list, int diceElementCount);
ComboBlock::List filterByDiceElementType(const ComboBlock::List& list, Element::Type type);
// For each block with at least one such die: how many it has
std::vector<int> getEachBlockDiceElementCount(const ComboBlock::List& list, int diceElementCount);
// Appends the blocks of each type in turn, up to the first type without any; true if there was none such.
bool checkByDiceElementType(const ComboBlock::List& list, ComboBlock::List& elementList,
                            std::span<const Element::Type> typeList);
} // namespace ComboBlock_Extension
