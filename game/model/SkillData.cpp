/*
 * Turns the JSON text of a hero's skill into typed rules, one for each element of the array. A
 * shared template walks the array and picks the parseRule overload by the skill's type; the leader
 * overload reads its trigger and conditions and then hands the same object to the active one for
 * target, filters and effect. A malformed rule throws, so the caller gets either the whole list or
 * none of it.
 */
#include "game/model/SkillData.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"

namespace {
// Returns a reference into rule, which must outlive its use.
const Value& required(const Dict& rule, std::string_view key) {
    if (auto* value = rule.if_contains(key)) return *value;
    throw std::invalid_argument(fmt::format("{} is missing", key));
}

void parseRule(const Dict& rule, ActiveSkillData& skill) {
    skill.target = targetFromText(ObjectExtensions::ToText(required(rule, "target")));
    if (auto* filters = rule.if_contains("targetFilterList")) skill.targetFilterList = parseTargetFilters(*filters);
    skill.effect = parseEffect(required(rule, "effect"));
    if (auto* value = rule.if_contains("effectMultiplier")) {
        if (!value->is_object()) throw std::invalid_argument("effectMultiplier is no object");
        // Created only when the key is there, so a rule without a multiplier stays distinguishable
        // from one whose multiplier is 0.
        auto& multiplier = skill.effectMultiplier.emplace();
        readEntries(value->get_object(), "multiplier", multiplier.multiplier);
        if (auto* filters = value->get_object().if_contains("targetFilterList"))
            multiplier.targetFilterList = parseTargetFilters(*filters);
    }
}

void parseRule(const Dict& rule, LeaderSkillData& skill) {
    readOptional(rule, "id", skill.id, "triggerChance", skill.triggerChance, "triggerChanceChance",
                 skill.triggerChanceChance);
    // A missing event throws, but an unknown name becomes Nil.
    skill.triggerEvent = enumFromName<TriggerEvent>(ObjectExtensions::ToText(required(rule, "triggerEvent")))
                             .value_or(TriggerEvent::Nil);
    if (auto* conditions = rule.if_contains("conditionList")) skill.conditionList = parseConditions(*conditions);
    // The cast selects the overload for active skills; without it this function would call itself
    // without end.
    parseRule(rule, static_cast<ActiveSkillData&>(skill));
}

template <class Skill> std::vector<Skill> parseSkill(std::string_view text, const Skill& blank) {
    std::vector<Skill> skills;
    for (auto& rule : parseJsonArray(text)) {
        if (!rule.is_object()) throw std::invalid_argument("a skill rule is no object");
        // Each rule starts as a copy of blank, which is how ownner_id gets into every leader rule
        // without being in the JSON.
        parseRule(rule.get_object(), skills.emplace_back(blank));
    }
    return skills;
}
} // namespace

std::vector<ActiveSkillData> parseActiveSkill(std::string_view text) {
    return parseSkill(text, ActiveSkillData());
}

std::vector<LeaderSkillData> parseLeaderSkill(std::string_view text, int ownner_id) {
    LeaderSkillData blank;
    blank.ownner_id = ownner_id;
    return parseSkill(text, blank);
}
