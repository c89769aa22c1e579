/*
 * Pins down the arithmetic of damage: first the attack value over the cleared blocks, then what a
 * target takes, then the damage of a status. In these cases fractions are cut off, results stay at
 * 1 or more, and what exceeds 64 bits ends at the largest value instead of wrapping.
 */
#include "game/battle/skills/DamageValueCalculator.h"

#include <gtest/gtest.h>

#include <limits>

using namespace DamageValueCalculator;
constexpr auto largest = std::numeric_limits<std::int64_t>::max();

namespace {
ComboBlock::List blocks(std::initializer_list<std::pair<float, float>> multipliers) {
    ComboBlock::List list;
    for (auto [block, combo] : multipliers) {
        list.emplace_back().blockMultiplier = block;
        list.back().comboMultiplier = combo;
    }
    return list;
}
} // namespace

TEST(DamageFormula, AttackValueOverBlocks) {
    ComboBlock::List none, one = blocks({{0.5f, 0.25f}}), two = blocks({{0.25f, 0}, {0.75f, 0.1f}});
    EXPECT_EQ(getDamageValue_Not_include_target(1234.9, nullptr, 0), 1);
    EXPECT_EQ(getDamageValue_Not_include_target(1234.9, &none, 0), 1);
    // The attack is cut to 1234 before it is multiplied: 1234 * (1 + 0.5 + 0.25) = 2159.5.
    EXPECT_EQ(getDamageValue_Not_include_target(1234.9, &one, 0), 2159);
    EXPECT_EQ(getDamageValue_Not_include_target(-5, &one, 0), 1);
    // The last argument is added for each block: 1000 * (1 + 0.25 + 0 + 1) + 1000 * (1 + 0.75 +
    // 0.1 + 1) = 5100.
    EXPECT_EQ(getDamageValue_Not_include_target(1000, &two, 1), 5100);
    EXPECT_EQ(getDamageValue_Not_include_target(1e15, &one, 0), 1'750'000'000'000'000);
    auto many = blocks({{0, 0}, {0, 0}, {0, 0}});
    EXPECT_EQ(getDamageValue_Not_include_target(9e18, &many, 0), largest);
}

TEST(DamageFormula, DamageOnATarget) {
    EXPECT_EQ(getDamageValue_include_target({.basicAtk = 99.9}), 99);
    // Bonuses are summed, not multiplied, and defense is cut to 20: 100 * 1.5 - 20.
    EXPECT_EQ(getDamageValue_include_target({.basicAtk = 100, .critical = 0.2, .element = 0.3f, .defense = 20.9}), 130);
    // Negative defense adds no damage.
    EXPECT_EQ(getDamageValue_include_target({.basicAtk = 100, .defense = -50}), 100);
    EXPECT_EQ(getDamageValue_include_target({.basicAtk = 100, .defense = 500}), 1);
    // 100 * (1 + 1.2 - 0.5 + 0.1)
    EXPECT_EQ(
        getDamageValue_include_target(
            {.basicAtk = 100, .angryDamage = 1.2f, .elementProtectionFactor = -0.5f, .allProtectionFactor = 0.1f}),
        180);
    EXPECT_EQ(getDamageValue_include_target({.basicAtk = 1, .elementProtectionValue = 16'777'217}), 16'777'217)
        << "protection enters as a float: 16777216";
    EXPECT_EQ(getDamageValue_include_target({.basicAtk = 9e18, .critical = 5}), largest);
}

TEST(DamageFormula, StatusDamage) {
    // 500 * 0.8 - 30
    EXPECT_EQ(getDamageValue_For_State(500, -0.2f, -30), 370);
    EXPECT_EQ(getDamageValue_For_State(0, 0, -30), 1);
}
