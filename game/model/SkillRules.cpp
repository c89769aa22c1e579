/*
 * Translates the parts of a skill rule from JSON values into enumerators with their arguments. In
 * each part an object's key names the kind and its value holds the arguments. Wrong containers
 * throw, whereas unknown names are tolerated, except for a target, which a rule can't do without.
 */
#include "game/model/SkillRules.h"

#include <algorithm>
#include <stdexcept>
#include <string>

namespace {
Dict argumentsOf(const Value& value) {
    // Arguments that are no object, such as a bare number, become an empty dictionary instead of
    // an error.
    return value.is_object() ? value.get_object() : Dict();
}

const Dict& object(const Value& value, const char* what) {
    if (!value.is_object()) throw std::invalid_argument(std::string(what) + " is no object");
    return value.get_object();
}
} // namespace

Target targetFromText(std::string_view name) {
    if (auto target = enumFromAnyCase<Target>(name)) return *target;
    throw std::invalid_argument("there is no target " + std::string(name));
}

std::vector<Condition> parseConditions(const Value& list) {
    if (!list.is_array()) throw std::invalid_argument("conditionList is no list");
    std::vector<Condition> conditions;
    for (auto& element : list.get_array()) {
        auto& entries = object(element, "a condition");
        for (auto& [name, type] : enumerators(Condition::ConditionType{})) // with several names the lowest code wins
            if (auto* value = entries.if_contains(name)) {
                // {"Atk": …, "Hp": …} becomes Hp, whose code 1 comes before Atk's 2, whatever the
                // order in the text.
                conditions.push_back({type, argumentsOf(*value)});
                break;
            }
    }
    return conditions;
}

std::vector<TargetFilter> parseTargetFilters(const Value& filters) {
    std::vector<TargetFilter> parsed;
    for (auto& [name, value] : object(filters, "targetFilterList")) {
        auto type = enumFromName<TargetFilter::FilterType>(name);
        // An unknown name still adds a filter, of type None and without its arguments, so the list
        // keeps the length of the object.
        parsed.push_back(type ? TargetFilter{*type, argumentsOf(value)} : TargetFilter());
    }
    return parsed;
}

Effect parseEffect(const Value& effect) {
    Effect parsed;
    // Each known name overwrites the one before, and an unknown one leaves the result alone:
    // HpChange, then Healing, then an unknown name gives Healing.
    for (auto& [name, value] : object(effect, "effect"))
        if (auto type = enumFromName<Effect::EffectType>(name)) parsed = {*type, argumentsOf(value)};
    return parsed;
}
