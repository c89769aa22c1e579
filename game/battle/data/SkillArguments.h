#pragma once
#include "game/battle/data/InGameTalentData.h"
#include "game/model/SkillRules.h"

#include <string_view>
#include <vector>

// The arguments of a condition, target filter, effect or talent. What each kind reads is listed in SkillArguments.cpp;
// complete() checks, converts and completes them once, when a rule is loaded, so whoever reads them later finds them
// all. It throws std::invalid_argument if one is missing or of the wrong kind.
class SkillArguments {
public:
    explicit SkillArguments(const Dict& args) : _args(args) {}
    SkillArguments(Dict&&) = delete; // it only looks at them

    bool has(std::string_view name) const { return _args.contains(name); }
    int integer(std::string_view name) const { return static_cast<int>(integer64(name)); }
    std::int64_t integer64(std::string_view name) const { return _args.at(name).as_int64(); }
    bool flag(std::string_view name) const { return integer(name) == 1; }
    double real(std::string_view name) const { return _args.at(name).as_double(); }
    float single(std::string_view name) const { return static_cast<float>(real(name)); }
    std::string_view text(std::string_view name) const { return _args.at(name).as_string(); }
    std::vector<int> integers(std::string_view name) const; // empty if absent

    static void complete(Condition& condition);
    static void complete(TargetFilter& filter);
    static void complete(Effect& effect);
    static void complete(InGameTalentData& talent);

private:
    const Dict& _args;
};
