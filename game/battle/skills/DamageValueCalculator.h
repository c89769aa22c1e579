#pragma once
#include "game/battle/data/ComboBlock.h"

#include <cstdint>

// What decides the damage of an attack on a target.
struct DamageFactors {
    double basicAtk = 0;
    const ComboBlock::List* blocks = nullptr; // of the attacker's element; null: the attack counts as it is
    float angryAtk = 0;
    double critical = 0;
    float element = 0;
    // Of the target. Protection above 0 means that it takes more damage.
    double defense = 0;
    float angryDamage = 0, elementProtectionFactor = 0, allProtectionFactor = 0;
    std::int64_t elementProtectionValue = 0, allProtectionValue = 0;
};

// The damage formulas. They follow the server's decimal arithmetic (game/model/Formula.h) in every step, so that both
// arrive at the same numbers. What goes beyond 64 bits counts as the largest value.
namespace DamageValueCalculator {
// The attack value that is shown while the player clears blocks; 1 without any
std::int64_t getDamageValue_Not_include_target(double basicAtk, const ComboBlock::List* blocks, float angryAtk);
std::int64_t getDamageValue_include_target(const DamageFactors& factors);
std::int64_t getDamageValue_For_State(double basicAtk, float allProtectionFactor, std::int64_t allProtectionValue);
} // namespace DamageValueCalculator
