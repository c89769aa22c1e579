/*
 * Tests a turn's blocks, or whether the hit was critical, against a hero's damage shields and
 * lowers the damage in place where they hold. The list versions skip expired shields and apply the
 * rest in order, so reductions multiply. Dice and block shields share the filtering, comparing and
 * reducing helpers.
 */
#include "game/battle/data/DamageShield.h"

#include "game/model/Formula.h"

#include <cmath>

namespace {
// At least 1 damage remains, even at a percentage of 1. With 0.5, a damage of 5 leaves 2.5 and
// becomes 2, while 7 leaves 3.5 and becomes 4.
std::int64_t reduced(std::int64_t damage, float percentage) {
    float left = (1 - percentage) * static_cast<float>(damage);
    return std::max(1LL, std::llrint(Decimal(left).to<double>())); // a half goes to the even neighbour
}

bool compare(int count, int baseOn, int wanted) {
    switch (baseOn) {
    case 0: return count == wanted;
    case 1: return count >= wanted;
    case -1: return count <= wanted;
    default: return true;
    }
}

// Works on its own copy of the list. A single two-element die drops its whole block unless withTwo
// is set, and likewise for three; -1 skips the element filter.
ComboBlock::List countingBlocks(ComboBlock::List blocks, int element, bool withTwo, bool withThree) {
    std::erase_if(blocks, [&](auto& block) {
        return (!withTwo && block.countOfTwoElementDice) || (!withThree && block.countOfThreeElementDice);
    });
    if (element == -1) return blocks;
    return ComboBlock_Extension::filterByDiceElementType(blocks, Element::intCodeToElementType(element));
}

template <class Shield>
bool passAll(const std::vector<Shield>& shields, const ComboBlock::List& blocks, std::int64_t& damage) {
    bool passed = true;
    for (auto& shield : shields) {
        if (!shield.isValid()) continue;
        // The short circuit keeps passed false after the first failure: two shields of 0.5 then
        // turn 100 into 50 and 25, even if the second would have been passed.
        passed = passed && shield.checkIfPassShield(blocks);
        if (!passed) damage = reduced(damage, shield.percentage);
    }
    return passed;
}
} // namespace

bool DiceCountDamageShield::checkIfPassShield(const ComboBlock::List& blocks) const {
    // A turn without blocks fails even a demand of "at most", which a count of 0 would meet.
    if (blocks.empty()) return false;
    int count = 0;
    if (elementOrNumOfElement || elementTypeIntCode == -1) {
        // Whole blocks are counted here, with all their dice, whereas the other branch counts
        // single dice and ignores the two flags.
        for (auto& block : countingBlocks(blocks, elementTypeIntCode, twoOfElementType, threeOfElementType))
            count += block.blockSize;
    } else {
        for (auto& block : blocks) count += block.diceWith(numOfElementType == 2 ? 2 : 3);
    }
    return compare(count, baseOn, diceCount);
}
bool DiceCountDamageShield::checkIfPassShield(const std::vector<DiceCountDamageShield>& shields,
                                              const ComboBlock::List& blocks, std::int64_t& damage) {
    return passAll(shields, blocks, damage);
}

bool BlockCountDamageShield::checkIfPassShield(const ComboBlock::List& blocks) const {
    if (blocks.empty()) return false;
    auto counting = countingBlocks(blocks, elementTypeIntCode, twoOfElementType, threeOfElementType);
    auto count = std::ranges::count_if(counting, [&](auto& block) { return block.blockSize >= blockSize; });
    return compare(static_cast<int>(count), baseOn, blockCount);
}
bool BlockCountDamageShield::checkIfPassShield(const std::vector<BlockCountDamageShield>& shields,
                                               const ComboBlock::List& blocks, std::int64_t& damage) {
    return passAll(shields, blocks, damage);
}

bool CriticalDamageShield::checkIfPassShield(const std::vector<CriticalDamageShield>& shields, bool isCritical,
                                             std::int64_t& damage) {
    // A critical hit keeps its full damage; otherwise every valid shield reduces it, as there is
    // no other demand to meet.
    if (isCritical) return true;
    bool passed = true;
    for (auto& shield : shields) {
        if (!shield.isValid()) continue;
        damage = reduced(damage, shield.percentage);
        passed = false;
    }
    return passed;
}
