/*
 * Computes hero attributes in two ways: from a curve between two values, or by adding up the gains
 * of the level table. For an owned hero, ownAttribute takes the table's sum and applies the bonus
 * for the player's zodiac, and gainOfLevel compares two such results. The price of levels and the
 * exp a level asks for come from the same local settings. Nothing is stored here, and settings
 * that can't be used are logged and replaced by a default or 0.
 */
#include "game/model/UserHeroHelper.h"

#include "engine/base/Log.h"
#include "game/model/Entries.h"
#include "game/model/Formula.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"

#include <cmath>

int UserHeroHelper::CalculateAttribute(int baseValue, int maxValue, int currentLevel, int maxLevel,
                                       float attribute_curve_value, float bonus) {
    FormulaNumber ba(baseValue), ma(maxValue), lv(currentLevel), mlv(maxLevel);
    FormulaNumber t(attribute_curve_value);
    using Float = FormulaNumber<float>;
    try {
        // The quotients are taken as floats to keep their fractions. Base 100, maximum 400, level
        // 5 of 10, curve 1 and bonus 1 give 100 * 4^0.5 = 200; at level 10 it is the full 400.
        float value = (ba * Pow(Float(ma) / Float(ba), Float(lv) / Float(mlv) * t)).value * bonus;
        // Converting a float beyond the range of int is undefined, so the size is checked first. A
        // NaN fails the comparison too and ends in the log.
        if (std::abs(value) < 2147483648.0f) return static_cast<int>(std::nearbyint(value));
        logError("an attribute of {} is too large", value);
    } catch (const FormulaError& error) {
        logError("no attribute for base {}, maximum {}, level {} of {}, curve {}: {}", baseValue, maxValue,
                 currentLevel, maxLevel, attribute_curve_value, error.what());
    }
    return 0;
}

UserHeroHelper::HeroLevelAttribute UserHeroHelper::CalculateAttribute(const HeroData& heroData, int currentLevel) {
    HeroLevelAttribute sum{heroData.base_hp, heroData.base_attack};
    auto settings = LocalSettingData::current();
    // A row holds what is gained on leaving its level, so the hero's own level isn't counted yet:
    // at level 3 the rows below 3 are added to the base.
    for (auto& row : settings->heroLevelDataList)
        if (row->exp_type == heroData.exp_type && row->level < currentLevel) {
            sum.hp += row->hp;
            sum.atk += row->atk;
        }
    return sum;
}

UserHeroHelper::HeroLevelAttribute UserHeroHelper::ownAttribute(const HeroData& heroData, int level) {
    int zodiac = static_cast<int>(User::current()->horoscrope.type);
    double share = 1;
    for (auto& entry : listAt(LocalSettingData::current()->heroAttributeBonusDict, std::to_string(heroData.hero_id))) {
        if (!entry.is_object()) continue;
        int wanted = 0;
        double bonus = 0;
        readOptional(objectAt(entry.get_object(), "requirement"), "zodiac", wanted);
        readOptional(entry.get_object(), "bonus", bonus);
        // Bonuses don't add up: the last matching entry decides. An entry without a zodiac keeps
        // wanted at 0 and is passed over. A bonus of 0.1 turns 250 hp into 275.
        if (wanted != 0 && wanted == zodiac) share = 1 + bonus;
    }
    auto sum = CalculateAttribute(heroData, level);
    return {static_cast<int>(std::lround(sum.hp * share)), static_cast<int>(std::lround(sum.atk * share))};
}

UserHeroHelper::HeroLevelAttribute UserHeroHelper::gainOfLevel(const HeroData& heroData, int level) {
    // Subtracting the rounded totals keeps the gain equal to the difference of the values shown.
    // With a share of 1.1, 103 and 107 become 113 and 118, a gain of 5, though 4 * 1.1 alone would
    // round to 4.
    auto now = ownAttribute(heroData, level), next = ownAttribute(heroData, level + 1);
    return {next.hp - now.hp, next.atk - now.atk};
}

UserHeroHelper::LevelPrice UserHeroHelper::levelPrice() {
    auto settings = LocalSettingData::current();
    auto& setting = settings->heroUpgradeRequirementDict;
    LevelPrice price;
    // Each round reads one number into the member it names. A missing, zero or negative one is
    // logged and leaves the default of 10, so a price is always positive.
    for (auto [part, key, member, known] :
         {std::tuple("requirement", "coin", &LevelPrice::coin, "Upgrade Requirement Not Found."),
          {"reward", "hero_exp", &LevelPrice::expPerCoin, "Upgrade Reward Not Found."}}) {
        int value = 0;
        readOptional(objectAt(setting, part), key, value);
        if (value > 0)
            price.*member = value;
        else
            logError("{}", known);
    }
    return price;
}

int UserHeroHelper::getNextLevelExp(int expType, int currentLevel) {
    if (auto row = LocalSettingData::current()->heroLevelDataList.find(expType, currentLevel)) return row->exp;
    logError("HeroLevelData not find for expType => {}, level => {}", expType, currentLevel);
    return 0;
}
