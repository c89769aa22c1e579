#pragma once
#include "game/battle/skills/SkillEffectOutput.h"
#include "game/battle/view/sequencer/PCSTree.h"

// Which step of a sequence shows what. Nothing that has to be shown depends on the sequence being right: whatever finds
// no step here is shown at the sequence's end.

// One hit: its share of what a skill did to each target
struct Hit {
    std::size_t record = 0; // in the list of damages
    bool isFirstHit = false, isLastHit = false;
    std::vector<std::pair<InGame_Character*, std::int64_t>> damageValueDict;
};
// By the show-damage steps. The hits of a record add up to exactly its damage.
std::map<int, Hit> splitDamage(const PCSTree& tree, const std::vector<MakeDamageData>& damages);

// The skills whose effects each trigger step runs
std::map<int, std::vector<int>> matchSkillEffects(const PCSTree& tree, const std::vector<int>& skillIds);
