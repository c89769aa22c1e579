#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"

#include <map>
#include <string>

// The tables that heroes and the account grow by

// A row of tbl_hero_level
struct HeroLevelData : DataModelBase {
    int hero_level_id = 0, exp_type = 0, level = 0;
    int exp = 0; // what a hero at this level needs for the next one
    std::string extra;
    int hp = 0, atk = 0; // gained at this level
    FIELDS(HeroLevelData, DataModelBase, hero_level_id, exp_type, level, exp, extra)

protected:
    void parse() override;
};

// A row of tbl_hero_skill_level. It belongs to the skills with the same max_level and max_level_exp.
struct HeroSkillLevel : DataModelBase {
    int hero_skill_level_id = 0, level = 0, max_level = 0, max_level_exp = 0;
    int exp = 0;
    std::string extra;
    int skillCountdown = 0; // how leaving this level changes the countdown
    int coin = 0;           // its price
    FIELDS(HeroSkillLevel, DataModelBase, hero_skill_level_id, level, max_level, max_level_exp, exp, extra)

protected:
    void parse() override;
};

// A row of tbl_hero_swallow: what the next hero swallowed adds to one of this element, and what it costs
struct HeroSwallowData : DataModelBase {
    int rarity = 0, element = 0, swallow_count = 0;
    std::string requirement;
    int ex_attack = 0, ex_hp = 0;
    float ex_critical_rate = 0;
    int swallowRequireGroupQty = 0;
    std::map<int, int> itemRequirementDict; // item → quantity
    int coinRequired = 0;
    FIELDS(HeroSwallowData, DataModelBase, rarity, element, swallow_count, requirement, ex_attack, ex_hp,
           ex_critical_rate)

protected:
    void parse() override;
};

// A row of tbl_level, a level of the account
struct Level : DataModelBase {
    int level_id = 0, level = 0, exp = 0, base_energy = 0;
    std::string extra;
    Dict extraDict;
    FIELDS(Level, DataModelBase, level_id, level, exp, base_energy, extra)

protected:
    void parse() override;
};
