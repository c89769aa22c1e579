#pragma once
#include "game/battle/data/SkillEffectBase.h"
#include "game/model/Element.h"

#include <cstdint>

// The lasting stat changes that skills have put on one character. Each entry holds finished amounts; whoever reads gets
// them combined.
struct InGameSkillEffectData {
    struct EffectData : SkillEffectBase {
        Effect::EffectType effectType = Effect::EffectType::None;
        bool buff = false; // helps its bearer
        std::int64_t hp_fix = 0, attack_fix = 0, critical_fix = 0, defense_fix = 0;
        float criticalChance_fix = 0;
        // What a hit does more (above 0) or less: as a share, and in points. From all elements, or from one.
        float protection_all_fix = 0, protection_fire_fix = 0, protection_water_fix = 0, protection_wood_fix = 0,
              protection_thunder_fix = 0;
        std::int64_t protection_all_value = 0, protection_fire_value = 0, protection_water_value = 0,
                     protection_wood_value = 0, protection_thunder_value = 0;
        float final_damage_fix = 1, skill_healing_fix = 1; // factors
        FIELDS(EffectData, SkillEffectBase, effectType, buff, hp_fix, attack_fix, critical_fix, defense_fix,
               criticalChance_fix, protection_all_fix, protection_fire_fix, protection_water_fix, protection_wood_fix,
               protection_thunder_fix, protection_all_value, protection_fire_value, protection_water_value,
               protection_wood_value, protection_thunder_value, final_damage_fix, skill_healing_fix)
    };
    std::vector<EffectData> skillEffectDataList; // in the order in which they came
    FIELDS(InGameSkillEffectData, NoFields, skillEffectDataList)

    template <class T> T sum(T EffectData::* fix) const {
        T total = 0;
        for (auto& entry : skillEffectDataList) total += entry.*fix;
        return total;
    }
    std::int64_t hp_fix() const { return sum(&EffectData::hp_fix); }
    std::int64_t attack_fix() const { return sum(&EffectData::attack_fix); }
    std::int64_t critical_fix() const { return sum(&EffectData::critical_fix); }
    std::int64_t defense_fix() const { return sum(&EffectData::defense_fix); }
    float criticalChance_fix() const { return sum(&EffectData::criticalChance_fix); }
    float protection_all_fix() const { return sum(&EffectData::protection_all_fix); }
    std::int64_t protection_all_value() const { return sum(&EffectData::protection_all_value); }
    float protection_fix(Element::Type attack) const; // 0 for elements that don't attack
    std::int64_t protection_value(Element::Type attack) const;
    float final_damage_fix() const { return factor(&EffectData::final_damage_fix); }
    float skill_healing_fix() const { return factor(&EffectData::skill_healing_fix); }

    // Where an entry keeps what it changes against attacks of one element; none for elements that don't attack.
    static float EffectData::* protectionFix(Element::Type attack);
    static std::int64_t EffectData::* protectionValue(Element::Type attack);

private:
    float factor(float EffectData::* fix) const {
        float product = 1;
        for (auto& entry : skillEffectDataList) product *= entry.*fix;
        return std::max(0.f, product);
    }
};
