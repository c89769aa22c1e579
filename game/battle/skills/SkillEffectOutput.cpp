/*
 * Keeps the routines of fired skills grouped by skill until they are taken, and hands out the
 * answers that belong to a single hit.
 */
#include "game/battle/skills/SkillEffectOutput.h"

#include <algorithm>
#include <iterator>

std::vector<Routine> takeAnswers(SkillAnswers& answers, const InGame_Character* attacker,
                                 const InGame_Character& target) {
    // The attacker's own entry is looked up first, nobody's second; only the first one found is
    // removed and returned.
    for (auto* from : {attacker, static_cast<const InGame_Character*>(nullptr)})
        if (auto found = answers.extract(InGame_Character::getAttacker_Taget_Signature(from, &target)))
            return std::move(found.mapped());
    return {};
}

void SkillEffectOutput::addSkillEffectFunc(int skill_id, Routine routine) {
    auto own = std::ranges::find(_routines, skill_id, [](auto& entry) { return entry.first; });
    if (own == _routines.end()) own = _routines.insert(own, {skill_id, std::vector<Routine>()});
    own->second.push_back(std::move(routine));
}

std::vector<Routine> SkillEffectOutput::takeAllSkillEffectFunc() {
    std::vector<Routine> all;
    // The exchange leaves the store empty, so a second call returns nothing.
    for (auto& [skill_id, routines] : std::exchange(_routines, {}))
        std::ranges::move(routines, std::back_inserter(all));
    return all;
}
