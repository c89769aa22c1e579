#pragma once
#include "game/model/SkillData.h"

#include <optional>
#include <span>
#include <string>

// A skill rule as the engine sees it, whatever it came from. Its arguments were checked and converted when it was
// loaded, so nothing can be missing in the middle of a turn.
struct InGame_SkillData {
    std::string ownner_id = "0", id = "1";
    float triggerChance = 0;       // 0 to 1
    float triggerChanceChance = 0; // the share of it that each earlier firing of the owner's passive skills takes away
    TriggerEvent triggerEvent = TriggerEvent::Nil;
    std::vector<Condition> conditionList;
    Target target = Target::HeroTeam;
    Effect effect;
    std::vector<TargetFilter> targetFilterList;
    std::optional<EffectMultiplier> effectMultiplier;
    FIELDS(InGame_SkillData, NoFields, ownner_id, id, triggerChance, triggerChanceChance, triggerEvent, conditionList,
           target, effect, targetFilterList, effectMultiplier)

    // Ties the rule to what it leaves behind. Active rules at the same place in two heroes' skills share theirs.
    std::string skillSignature() const { return "u:" + ownner_id + "_id:" + id; }
};

using SkillRuleList = std::vector<InGame_SkillData>;

// From a hero's leader skill, a hero's active skill and the text of an enemy's skill. A faulty rule is logged and left
// out; the others keep their ids.
SkillRuleList loadSkillRules(const std::vector<LeaderSkillData>& leaderSkill);
SkillRuleList loadSkillRules(const std::vector<ActiveSkillData>& activeSkill);
SkillRuleList loadSkillRules(std::string_view enemySkillText);

// Passive rules stand in the order of their events, so that those for one event are found at once.
SkillRuleList inOrderOfEvents(SkillRuleList rules);
std::span<const InGame_SkillData> rulesFor(const SkillRuleList& passiveRules, TriggerEvent event);
