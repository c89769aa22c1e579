/*
 * Builds the record of an attack for each of the three attack types and finds what an attack does
 * to a given target. The factories fill the struct by position, so their values must follow the
 * order of its fields. A normal or status attack has exactly one target, while a skill brings its
 * own list.
 */
#include "game/battle/data/InGameAttackData.h"

#include <algorithm>

// Compares addresses and returns the first match, or null if the character isn't a target. The
// result points into the vector, so adding targets can invalidate it.
const InGameAttackData::AttackDetail* InGameAttackData::detail(const InGame_Character* target) const {
    auto found = std::ranges::find(attackDetailDict, target, [](auto& entry) { return entry.first; });
    return found == attackDetailDict.end() ? nullptr : &found->second;
}
InGameAttackData::AttackDetail* InGameAttackData::detail(const InGame_Character* target) {
    return const_cast<AttackDetail*>(std::as_const(*this).detail(target));
}

InGameAttackData InGameAttackData::createNormalAttackData(InGame_Character& attackingSide, InGame_Character& target,
                                                          const AttackDetail& detail) {
    return {AttackType::Normal, &attackingSide, attackingSide.element, {{&target, detail}}};
}
InGameAttackData InGameAttackData::createStateAttackData(InGame_Character& target, ::State::StateType stateType,
                                                         std::int64_t attackValue, bool isDeadlyAtk,
                                                         bool afterDeadlyAtk) {
    AttackDetail detail{.attackValue = attackValue, .isDeadlyAtk = isDeadlyAtk, .afterDeadlyAtk = afterDeadlyAtk};
    // A status has neither attacker nor element; this is the only factory that sets stateType.
    return {AttackType::State, nullptr, {}, {{&target, detail}}, stateType};
}
InGameAttackData InGameAttackData::createActiveSkillAttackData(InGame_Character* attackingSide,
                                                               std::optional<Element> attackElement,
                                                               AttackDetails details) {
    return {AttackType::Skill, attackingSide, attackElement, std::move(details)};
}
