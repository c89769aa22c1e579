#include "game/battle/skills/SkillEffectOutput.h"

#include <algorithm>
#include <iterator>

void SkillEffectOutput::addSkillEffectFunc(int skill_id, Routine routine) {
    auto own = std::ranges::find(_routines, skill_id, [](auto& entry) { return entry.first; });
    if (own == _routines.end()) own = _routines.insert(own, {skill_id, std::vector<Routine>()});
    own->second.push_back(std::move(routine));
}

std::vector<Routine> SkillEffectOutput::takeAllSkillEffectFunc() {
    std::vector<Routine> all;
    for (auto& [skill_id, routines] : std::exchange(_routines, {}))
        std::ranges::move(routines, std::back_inserter(all));
    return all;
}
