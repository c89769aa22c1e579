#pragma once
#include "engine/scene/Routine.h"
#include "game/battle/data/InGameAttackData.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

// What skills answer to the hits of an attack, to be shown around each: by attack signature
// (InGame_Character::getAttacker_Taget_Signature).
using SkillAnswers = std::map<std::string, std::vector<Routine>>;
// Those to the hit on one target; a skill that strikes its own side counts as nobody's.
std::vector<Routine> takeAnswers(SkillAnswers& answers, const InGame_Character* attacker,
                                 const InGame_Character& target);

// Damage that a skill has dealt, to be shown.
struct MakeDamageData {
    int skill_id = 0;
    InGameAttackData inGameAttackData;
    SkillAnswers beforeAtk_skillEffectDict, afterAtk_skillEffectDict;
};

// What fired skills hand back: the battle's records have changed already, these routines show it (or, for dice effects,
// do it). Those of one skill stay together.
class SkillEffectOutput {
public:
    std::vector<MakeDamageData> makeDamageDataList;

    void addSkillEffectFunc(int skill_id, Routine routine);
    std::vector<Routine> takeAllSkillEffectFunc();
    std::vector<std::pair<int, std::vector<Routine>>> takeSkillEffects() { return std::exchange(_routines, {}); }
    bool empty() const { return _routines.empty() && makeDamageDataList.empty(); }

private:
    std::vector<std::pair<int, std::vector<Routine>>> _routines; // by skill id, in the order of first use
};
