/*
 * Works out what a talent does at a level, what a level costs and which number its description
 * shows. A raised talent is a copy whose arguments are computed anew from its table row, and the
 * displayed number is read from those arguments alone, so the two stay in step.
 */
#include "game/model/TalentData.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"

Dict HeroTalentData::argsAt(int level) const {
    Dict definition = parseJsonObject(extra), args = objectAt(definition, "args");
    for (auto& [name, step] : objectAt(definition, "growth")) {
        auto& value = args[name];
        double grown = ObjectExtensions::ToDouble(value) + ObjectExtensions::ToDouble(step) * (level - 1);
        constexpr double noise = 1e-9;
        // A fractional base stays fractional, another is cut to a whole number: base 2 with growth
        // 0.5 gives 2 at level 2 and 3 at level 3. The noise keeps a sum like 2.9999999999 from
        // being cut to 2.
        value = value.is_double() ? Value(grown) : Value(static_cast<std::int64_t>(grown + noise)); // dice stay whole
    }
    return args;
}

std::string HeroTalentData::getTalentTypeSpriteName(int type) {
    return type < 0 ? "" : fmt::format("Talent{:03}", type);
}

std::string HeroTalentData::getTalentRateSpriteName(int rate) {
    return fmt::format("TalentBG{:03}", rate);
}

void HeroTalentLevelData::parse() {
    Dict options = parseJsonObject(requirement);
    option1Dict = objectAt(options, "1");
    option2Dict = objectAt(options, "2");
}

Dict HeroTalentLevelData::tryGetOption1_subDict(int element) const {
    return objectAt(objectAt(option1Dict, std::to_string(element)), "item");
}

int HeroTalentLevelData::tryGetOption2_credit() const {
    int credit = 0;
    readOptional(option2Dict, "credit", credit);
    return credit;
}

UserHeroTalentData UserHeroTalentData::raisedTo(int level) const {
    UserHeroTalentData raised = *this;
    raised.talent_lv = level;
    // Without a table row the copy keeps the arguments of the old level.
    if (heroTalentData) raised.argsDict = heroTalentData->argsAt(level);
    return raised;
}

std::string UserHeroTalentData::displayValue() const {
    using enum TalentType;
    auto percentage = [this](std::string_view key) {
        auto* value = argsDict.if_contains(key);
        // Six significant digits hide the float's error, so 0.07 shows as "7".
        return value ? fmt::format("{:.6g}", ObjectExtensions::ToFloat(*value) * 100) : "";
    };
    switch (talent_type) {
    case State_Immune:
    case SkillSeal_Immune:
    case Break_Ignore:
    case Attack_When_OtherElementBlock: return percentage("chance");
    case AciveSkillCD_Reduce: {
        auto* value = argsDict.if_contains("value");
        return value ? ObjectExtensions::ToText(*value) : "";
    }
    default: return percentage("percentage");
    }
}
