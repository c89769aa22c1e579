#include "game/model/UserHeroHelper.h"

#include "engine/base/Log.h"
#include "game/model/Formula.h"
#include "game/model/LocalSettingData.h"

#include <cmath>

int UserHeroHelper::CalculateAttribute(int baseValue, int maxValue, int currentLevel, int maxLevel,
                                       float attribute_curve_value, float bonus) {
    FormulaNumber ba(baseValue), ma(maxValue), lv(currentLevel), mlv(maxLevel);
    FormulaNumber t(attribute_curve_value);
    using Float = FormulaNumber<float>;
    try {
        float value = (ba * Pow(Float(ma) / Float(ba), Float(lv) / Float(mlv) * t)).value * bonus;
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
    for (auto& row : settings->heroLevelDataList)
        if (row->exp_type == heroData.exp_type && row->level < currentLevel) {
            sum.hp += row->hp;
            sum.atk += row->atk;
        }
    return sum;
}

int UserHeroHelper::getNextLevelExp(int expType, int currentLevel) {
    if (auto row = LocalSettingData::current()->heroLevelDataList.find(expType, currentLevel)) return row->exp;
    logError("HeroLevelData not find for expType => {}, level => {}", expType, currentLevel);
    return 0;
}
