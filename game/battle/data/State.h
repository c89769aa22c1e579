#pragma once
#include "game/battle/data/SkillEffectBase.h"

#include <cstdint>

// A status effect on a character.
struct State : SkillEffectBase {
    enum class StateType { Angry, Poison, Exhaustion, Stun };
    using enum StateType;

    StateType stateType = Angry;
    std::int64_t damage = 0;      // from the effect that brought it
    std::int64_t extraDamage = 0; // from other skills
    FIELDS(State, SkillEffectBase, stateType, damage, extraDamage)

    std::int64_t stateDamage() const { return damage + extraDamage; }
    static StateType intCodeToStateType(int code); // the codes are 0 to 3; any other is logged and becomes Angry
};
ENUMERATORS(State::StateType, Angry, Poison, Exhaustion, Stun)

// Keeps one status off a character.
struct StateShield {
    State::StateType stateType = State::Angry;
    std::string skillSignature;
    int remainTurn = 0;
    bool isInfinity = false;
    FIELDS(StateShield, NoFields, stateType, skillSignature, remainTurn, isInfinity)

    bool isValid() const { return remainTurn > 0 || isInfinity; }
    bool isLeaderSkill() const { return isLeaderSkillSignature(skillSignature); }
};

namespace Shield {
// The marks that a character's shields show
enum class ShieldType {
    DiceCountShield,
    BlockCountShield,
    CriticalShield,
    StateShield_Angry,
    StateShield_Poison,
    StateShield_Exhaustion,
    StateShield_Stun,
    State // all status shields as one
};
constexpr ShieldType stateToShieldType(::State::StateType state) {
    return static_cast<ShieldType>(static_cast<int>(ShieldType::StateShield_Angry) + static_cast<int>(state));
}
} // namespace Shield
