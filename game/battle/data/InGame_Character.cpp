/*
 * Answers whether a fighter is under a state or state shield, counting only entries that are still
 * valid, and builds names for fighters and attacks from side and place.
 */
#include "game/battle/data/InGame_Character.h"

bool InGame_Character::isInState(State::StateType type) const {
    return std::ranges::any_of(stateList, [=](auto& state) { return state.stateType == type && state.isValid(); });
}
bool InGame_Character::isInStateShield(State::StateType type) const {
    return std::ranges::any_of(stateShieldList,
                               [=](auto& shield) { return shield.stateType == type && shield.isValid(); });
}

std::string InGame_Character::getDebugName() const {
    return (asHero() ? "Hero_" : "Enemy_") + std::string(enumName(general_pos()));
}
std::string InGame_Character::getAttacker_Taget_Signature(const InGame_Character* attacker,
                                                          const InGame_Character* target) {
    // The names are joined without a separator, as in Hero_P_1Enemy_P_3; without an attacker,
    // Enemy_P_3 is left.
    return (attacker ? attacker->getDebugName() : "") + (target ? target->getDebugName() : "");
}
