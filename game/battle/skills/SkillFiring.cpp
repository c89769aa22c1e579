/*
 * Gives effects their shared steps: queueing routines and damage in the pass under the rule's id,
 * and working out multipliers and whose hit points change.
 */
#include "game/battle/skills/SkillFiring.h"

#include <utility>

void SkillFiring::show(Routine routine) {
    pass.output.addSkillEffectFunc(skill_id, std::move(routine));
}

bool SkillFiring::flashesIcon() {
    // Asking claims the flash: a true answer enters the owner in pass.flashed, so later calls in
    // the same pass get false.
    if (!isPassiveSkill || !owner.asHero() || std::ranges::count(pass.flashed, &owner)) return false;
    pass.flashed.push_back(&owner);
    return true;
}

void SkillFiring::deal(const SkillDamage& damage) {
    auto made = battle.calculateActiveSkillDamage(damage);
    made.skill_id = skill_id;
    pass.output.makeDamageDataList.push_back(std::move(made));
}

SkillFiring::Multipliers SkillFiring::multipliers() const {
    if (!rule.effectMultiplier) return {};
    return {getTarget(rule.effectMultiplier->targetFilterList, targets, {inGameData, &owner}),
            rule.effectMultiplier->multiplier};
}

Characters SkillFiring::hitPointBearers() const {
    if (rule.target != Target::HeroTeam) return targets;
    // For an enemy's rule the first target stands for the team, so targets must not be empty;
    // checkIfSkillTrigger drops rules without targets beforehand.
    return {owner.asHero() ? &owner : targets.front()};
}

Routine refreshHitPoints(const Characters& characters, bool proportional, SkillDisplay& display) {
    std::vector<Routine> bars;
    for (auto* character : characters) {
        // The records change first, because the bar is given the new values.
        character->updateHpMaxAndCurrent(proportional);
        bars.push_back(
            display.updateCharacterHpBarMaxAndCurrent(*character, character->maxHp(), character->currentHp()));
    }
    return display.group(std::move(bars));
}
