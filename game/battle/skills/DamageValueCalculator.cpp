/*
 * Computes attack, hit and state damage in FormulaNumber arithmetic, with intermediate results cut
 * to whole numbers at fixed points. Block damage is summed first, then scaled by the target's
 * factors, and flat protection and defense come last. Formulas run inside calculateDamage, which
 * turns their exceptions into plain results.
 */
#include "game/battle/skills/DamageValueCalculator.h"

#include "engine/base/Log.h"
#include "game/model/Formula.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {
using Single = FormulaNumber<float>;
using Double = FormulaNumber<double>;
using Whole = FormulaNumber<long long>;
const FormulaNumber one = 1;
constexpr std::int64_t largest = std::numeric_limits<std::int64_t>::max();

// Rounds down, also below zero: -2.5 becomes -3.
Double FTI(Double value) {
    return std::floor(value.value);
}
Whole Max(long long least, Double value) { // loses the fraction
    return std::max(least, Whole(value).value);
}

// The server takes these amounts as floats.
Whole protection(std::int64_t value) {
    // A float keeps 24 significant bits, so 16777217 counts as 16777216. From 2^63 on llrint could
    // not return the value, hence the exception, which calculateDamage must catch.
    auto single = static_cast<float>(value);
    if (std::abs(single) >= 0x1p63f) throw FormulaOverflow("protection value");
    return std::llrint(single);
}

std::int64_t capped(double value) {
    // Casting a double that does not fit is undefined, so the test comes first; NaN fails it and
    // gives the largest value too.
    return value < 0x1p63 ? static_cast<std::int64_t>(value) : largest;
}

template <class Formula> std::int64_t calculateDamage(Formula formula) {
    try {
        return formula();
    } catch (const FormulaOverflow& error) {
        logError("Damage formula: {}", error.what());
        return largest;
    } catch (const FormulaError& error) {
        logError("Damage formula: {}", error.what());
        // A failed formula yields 0, below the minimum of 1 that the formulas themselves keep.
        return 0;
    }
}

std::int64_t sumOverBlocks(double basicAtk, const ComboBlock::List& blocks, float angryAtk) {
    std::int64_t sum = 0;
    for (auto& block : blocks) {
        auto value = calculateDamage([&] {
            // Bonuses add up: an attack of 100 with multipliers of 0.5 and 0.25 gives 175. Every
            // block is rounded down on its own before summing.
            auto factor = one + Single(block.blockMultiplier) + Single(block.comboMultiplier) + Single(angryAtk);
            return capped(FTI(Double(Max(0, basicAtk) * factor)).value);
        });
        // Compares by subtraction, as the addition itself could overflow.
        sum = value > largest - sum ? largest : sum + value;
    }
    return sum;
}
} // namespace

std::int64_t DamageValueCalculator::getDamageValue_Not_include_target(double basicAtk, const ComboBlock::List* blocks,
                                                                      float angryAtk) {
    return std::max<std::int64_t>(1, blocks ? sumOverBlocks(basicAtk, *blocks, angryAtk) : 0);
}

std::int64_t DamageValueCalculator::getDamageValue_include_target(const DamageFactors& factors) {
    // Without blocks angryAtk has no effect.
    auto sum =
        factors.blocks ? sumOverBlocks(factors.basicAtk, *factors.blocks, factors.angryAtk) : capped(factors.basicAtk);
    return calculateDamage([&] {
        Whole basicDamage = std::max<long long>(1, sum);
        // The factors are added, not multiplied: critical 0.5 and element 0.5 double the damage.
        // From 100 that makes 200, and with protection 10 and defense 60 the hit is 150. A
        // negative defense counts as 0.
        auto factor = one + Double(factors.critical) + Single(factors.element) + Single(factors.angryDamage) +
                      Single(factors.elementProtectionFactor) + Single(factors.allProtectionFactor);
        auto damage = basicDamage * factor + protection(factors.elementProtectionValue) +
                      protection(factors.allProtectionValue) - Max(0, factors.defense);
        return Max(1, FTI(damage)).value;
    });
}

std::int64_t DamageValueCalculator::getDamageValue_For_State(double basicAtk, float allProtectionFactor,
                                                             std::int64_t allProtectionValue) {
    return calculateDamage([&] {
        // Defense plays no part here: 100 with a factor of 0.5 and a value of 5 gives 155.
        auto damage = Double(basicAtk) * (one + Single(allProtectionFactor)) + protection(allProtectionValue);
        return Max(1, FTI(damage)).value;
    });
}
