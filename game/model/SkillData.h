#pragma once
#include "game/core/DataModelBase.h"
#include "game/model/SkillRules.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A rule of a hero's active skill
struct ActiveSkillData {
    Effect effect;
    Target target{};
    std::vector<TargetFilter> targetFilterList;
    std::optional<EffectMultiplier> effectMultiplier;
    FIELDS(ActiveSkillData, NoFields, effect, target, targetFilterList, effectMultiplier)
};

// A rule of a hero's leader skill, which fires by itself
struct LeaderSkillData : ActiveSkillData {
    int ownner_id = 0; // the owned hero, 0 for a borrowed one
    std::string id;
    float triggerChance = 0, triggerChanceChance = 0;
    TriggerEvent triggerEvent{};
    std::vector<Condition> conditionList;
    FIELDS(LeaderSkillData, ActiveSkillData, ownner_id, id, triggerChance, triggerChanceChance, triggerEvent,
           conditionList)
};

// The rules in the JSON text of a skill. A text that is no array has none; a malformed rule throws.
std::vector<ActiveSkillData> parseActiveSkill(std::string_view text);
std::vector<LeaderSkillData> parseLeaderSkill(std::string_view text, int ownner_id);

// A row of tbl_hero_skill
struct SkillData : DataModelBase {
    int hero_skill_id = 0;
    std::string name, description;
    int type = 0;
    int group = 0; // a hero fed one whose active skill has the same group gains active-skill experience
    int max_level_exp = 0, max_level = 0;
    int min_countdown = 0, max_countdown = 0; // at the top level and at level 1
    std::string extra;                        // the rules
    FIELDS(SkillData, DataModelBase, hero_skill_id, name, description, type, group, max_level_exp, max_level,
           min_countdown, max_countdown, extra)
};
