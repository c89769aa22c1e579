/*
 * Turns cleared dice into blocks with their multipliers and answers questions about a turn's list
 * of them. The constructor derives the numbers from the element count of each die; the list
 * functions then sort, compare, group or filter by those stored numbers. Functions that return a
 * list build a new one, while sortComboBlockList reorders its argument and checkByDiceElementType
 * appends to one.
 */
#include "game/battle/data/ComboBlock.h"

#include <algorithm>
#include <iterator>

namespace {
constexpr float blockSizeFactor = 0.25f, comboFactor = 0.15f;

std::vector<int> sizesDescending(const ComboBlock::List& list) {
    std::vector<int> sizes;
    for (auto& block : list) sizes.push_back(block.blockSize);
    std::ranges::sort(sizes, std::greater());
    return sizes;
}
} // namespace

// Five dice cleared as the third block get a blockMultiplier of (5 - 3) * 0.25 = 0.5 and a
// comboMultiplier of (3 - 1) * 0.15 = 0.3. blockSize must stay declared before blockMultiplier,
// which is computed from it. A die with 0 elements adds to the size but to none of the three
// counts.
ComboBlock::ComboBlock(int combo, Element::Type type, std::span<const int> elementCounts)
    : combo(combo),
      blockSize(static_cast<int>(elementCounts.size())),
      type(type),
      blockMultiplier((blockSize - blockSizeThreshold) * blockSizeFactor),
      comboMultiplier((combo - 1) * comboFactor),
      countOfOneElementDice(static_cast<int>(std::ranges::count(elementCounts, 1))),
      countOfTwoElementDice(static_cast<int>(std::ranges::count(elementCounts, 2))),
      countOfThreeElementDice(static_cast<int>(std::ranges::count(elementCounts, 3))) {}

int ComboBlock::diceWith(int elementCount) const {
    if (elementCount == 1) return countOfOneElementDice;
    return elementCount == 2 ? countOfTwoElementDice : countOfThreeElementDice;
}

void ComboBlock::sortComboBlockList(List& list, bool desc) {
    if (desc)
        std::ranges::stable_sort(list, std::greater(), &ComboBlock::blockSize);
    else
        std::ranges::stable_sort(list, std::less(), &ComboBlock::blockSize);
}

// Vectors compare element by element, so sizes 5, 3 beat 4, 4, 4, and 4, 3 beats a lone 4. The
// result refers to one of the arguments, which must outlive it.
const ComboBlock::List& ComboBlock::compareComboBlockList(const List& a, const List& b) {
    return sizesDescending(a) > sizesDescending(b) ? a : b;
}

std::array<int, 3> ComboBlock::getDiceClearedCount(const List& list) {
    std::array<int, 3> counts{};
    for (auto& block : list)
        for (int elements = 1; elements <= 3; ++elements) counts[elements - 1] += block.diceWith(elements);
    return counts;
}

// Sorting a copy brings equal sizes together, so comparing with the last group is enough. Sizes 4,
// 3, 3 give size 3 with number 2, then size 4 with number 1.
std::vector<std::pair<ComboBlock, int>> ComboBlock::getComboBlockDict(const List& list) {
    List sorted = list;
    sortComboBlockList(sorted, false);
    std::vector<std::pair<ComboBlock, int>> groups;
    for (auto& block : sorted) {
        if (groups.empty() || groups.back().first.blockSize != block.blockSize) {
            groups.emplace_back(block, 1);
            continue;
        }
        auto& [first, count] = groups.back();
        // The one-element count stays that of the first block alone.
        first.countOfTwoElementDice += block.countOfTwoElementDice;
        first.countOfThreeElementDice += block.countOfThreeElementDice;
        ++count;
    }
    return groups;
}

ComboBlock::List ComboBlock_Extension::filterByDiceElementCount(const ComboBlock::List& list, int diceElementCount) {
    ComboBlock::List found;
    std::ranges::copy_if(list, std::back_inserter(found),
                         [&](auto& block) { return block.diceWith(diceElementCount) == block.blockSize; });
    return found;
}

ComboBlock::List ComboBlock_Extension::filterByDiceElementType(const ComboBlock::List& list, Element::Type type) {
    ComboBlock::List found;
    std::ranges::copy_if(list, std::back_inserter(found), [&](auto& block) { return block.type == type; });
    return found;
}

// Blocks without such dice are left out, so positions in the result don't match those in the list.
std::vector<int> ComboBlock_Extension::getEachBlockDiceElementCount(const ComboBlock::List& list,
                                                                    int diceElementCount) {
    std::vector<int> counts;
    for (auto& block : list)
        if (int count = block.diceWith(diceElementCount)) counts.push_back(count);
    return counts;
}

bool ComboBlock_Extension::checkByDiceElementType(const ComboBlock::List& list, ComboBlock::List& elementList,
                                                  std::span<const Element::Type> typeList) {
    // all_of stops at the first type without blocks, but what was appended before stays in
    // elementList. An empty typeList gives true.
    return std::ranges::all_of(typeList, [&](Element::Type type) {
        auto found = filterByDiceElementType(list, type);
        elementList.insert(elementList.end(), found.begin(), found.end());
        return !found.empty();
    });
}
