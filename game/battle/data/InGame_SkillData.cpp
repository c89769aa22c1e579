/*
 * Brings three sources of skill rules, leader skills, active skills and an enemy's JSON text, into
 * one form. Each loader passes its list to load, which picks the fitting read overload, numbers
 * the rule if asked, checks its arguments and drops it if anything throws. Passive rules must then
 * be sorted by inOrderOfEvents before rulesFor can find those of an event.
 */
#include "game/battle/data/InGame_SkillData.h"

#include "engine/base/Log.h"
#include "game/battle/data/SkillArguments.h"
#include "game/core/JsonText.h"
#include "game/core/ObjectExtensions.h"

namespace {
// An active rule waits for no event and has no chance of its own, so its chance is set to 1.
InGame_SkillData read(const ActiveSkillData& skill) {
    InGame_SkillData rule;
    rule.triggerChance = 1;
    rule.target = skill.target;
    rule.effect = skill.effect;
    rule.targetFilterList = skill.targetFilterList;
    rule.effectMultiplier = skill.effectMultiplier;
    return rule;
}

InGame_SkillData read(const LeaderSkillData& skill) {
    // The cast selects the overload for active skills; without it this function would call itself
    // without end. The chance of 1 set there is replaced below.
    auto rule = read(static_cast<const ActiveSkillData&>(skill));
    // Owner 12 with rule 3 gets the signature u:12_ls_id:3.
    rule.ownner_id = std::to_string(skill.ownner_id) + "_ls";
    rule.id = skill.id;
    rule.triggerChance = skill.triggerChance;
    rule.triggerChanceChance = skill.triggerChanceChance;
    rule.triggerEvent = skill.triggerEvent;
    rule.conditionList = skill.conditionList;
    return rule;
}

// {"Hp": {"moreThan": 1, ...}}: only the first pair counts, and only an object gives arguments.
template <class Part> Part readFirstPair(const Dict& pairs) {
    Part part;
    if (pairs.empty()) return part;
    auto& [name, args] = *pairs.begin();
    // An unknown name gives the zero value of the enum instead of an error.
    part.type = enumFromName<decltype(part.type)>(name).value_or(decltype(part.type){});
    if (args.is_object()) part.args = args.get_object();
    return part;
}

// Target and effect are required, and at throws without them. The other entries may be absent and
// leave the defaults, so a rule without triggerChance keeps 0. An unknown event becomes Nil.
InGame_SkillData read(const Value& enemySkill) {
    auto& entries = enemySkill.as_object();
    InGame_SkillData rule;
    if (auto* chance = entries.if_contains("triggerChance")) rule.triggerChance = ObjectExtensions::ToFloat(*chance);
    if (auto* decay = entries.if_contains("triggerChanceChance"))
        rule.triggerChanceChance = ObjectExtensions::ToFloat(*decay);
    if (auto* event = entries.if_contains("triggerEvent"); event && event->is_string())
        rule.triggerEvent = enumFromName<TriggerEvent>(event->get_string()).value_or(TriggerEvent::Nil);
    if (auto* conditions = entries.if_contains("conditionList"))
        for (auto& condition : conditions->as_array())
            rule.conditionList.push_back(readFirstPair<Condition>(condition.at("condition").as_object()));
    rule.target = targetFromText(entries.at("target").as_string());
    if (auto* filters = entries.if_contains("targetFilterList")) rule.targetFilterList = parseTargetFilters(*filters);
    auto effect = entries.at("effect").as_object();
    if (!effect.empty()) { // two effects have names of their own here
        auto name = effect.begin()->key();
        if (name == "PlayerActiveSkillCDChange") effect = {{"ActiveSkillCDChange", effect.begin()->value()}};
        if (name == "PlayerActiveSkillSeal") effect = {{"ActiveSkillSeal", effect.begin()->value()}};
    }
    rule.effect = readFirstPair<Effect>(effect);
    return rule;
}

// Takes the rule by reference, as complete works on the arguments in place.
void checkArguments(InGame_SkillData& rule) {
    for (auto& condition : rule.conditionList) SkillArguments::complete(condition);
    for (auto& filter : rule.targetFilterList) SkillArguments::complete(filter);
    SkillArguments::complete(rule.effect);
    if (rule.effectMultiplier)
        for (auto& filter : rule.effectMultiplier->targetFilterList) SkillArguments::complete(filter);
    // The number is not kept; the call matters only if it throws, which makes load leave the rule
    // out.
    ObjectExtensions::ToInt(Value(rule.id));
}

// Rules whose text gives them no id are numbered from 1.
template <class Skills> SkillRuleList load(const Skills& skills, bool numbered) {
    SkillRuleList rules;
    int place = 0;
    for (auto& skill : skills) {
        // Counted before anything can throw: if the second of three rules is faulty, the others
        // are 1 and 3.
        ++place;
        try {
            auto rule = read(skill);
            if (numbered) rule.id = std::to_string(place);
            checkArguments(rule);
            rules.push_back(std::move(rule));
        } catch (const std::exception& wrong) {
            logError("Skill rule {} left out: {}", place, wrong.what());
        }
    }
    return rules;
}
} // namespace

SkillRuleList inOrderOfEvents(SkillRuleList rules) {
    // Stable, so rules for the same event stay in the order they were written.
    std::ranges::stable_sort(rules, {}, &InGame_SkillData::triggerEvent);
    return rules;
}
// A binary search, right only on sorted rules. The span looks into the given list, so that list
// must outlive it and stay unchanged; it is empty if no rule has the event.
std::span<const InGame_SkillData> rulesFor(const SkillRuleList& passiveRules, TriggerEvent event) {
    return std::ranges::equal_range(passiveRules, event, {}, &InGame_SkillData::triggerEvent);
}

SkillRuleList loadSkillRules(const std::vector<LeaderSkillData>& leaderSkill) {
    return inOrderOfEvents(load(leaderSkill, false));
}
SkillRuleList loadSkillRules(const std::vector<ActiveSkillData>& activeSkill) {
    return load(activeSkill, true);
}
// Left in the order of the text, so a caller who needs them as passive rules sorts them. Parsing
// happens outside the try in load, so an exception from it reaches the caller.
SkillRuleList loadSkillRules(std::string_view enemySkillText) {
    return load(parseJsonArray(enemySkillText), true);
}
