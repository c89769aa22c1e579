#pragma once
#include "engine/data/Value.h"
#include "game/core/DataModelBase.h"

#include <memory>
#include <string>

enum class TalentType {
    State_Immune,
    SkillSeal_Immune,
    Element_DamageReduce,
    AttackFrom_DamageReduce,
    Poison_DamageReduce,
    NonCrit_DamageReduce,
    Break_Ignore,
    AciveSkillCD_Reduce, // spelled like this in the data
    Attack_When_OtherElementBlock,
    SpreadAttack
};
ENUMERATORS(TalentType, State_Immune, SkillSeal_Immune, Element_DamageReduce, AttackFrom_DamageReduce,
            Poison_DamageReduce, NonCrit_DamageReduce, Break_Ignore, AciveSkillCD_Reduce, Attack_When_OtherElementBlock,
            SpreadAttack)

// A row of tbl_hero_talent
struct HeroTalentData : DataModelBase {
    int hero_talent_id = 0;
    std::string name, description;
    int type = 0; // of its icon
    int group = 0;
    int rate = 0; // quality, 1 to 5
    std::string extra;
    FIELDS(HeroTalentData, DataModelBase, hero_talent_id, name, description, type, group, rate, extra)

    Dict argsAt(int level) const; // each level above the first adds the same to them
    static std::string getTalentTypeSpriteName(int type);
    static std::string getTalentRateSpriteName(int rate);
};

// A row of tbl_hero_talent_level: what the step from the level below to `level` costs, in items or in credit
struct HeroTalentLevelData : DataModelBase {
    int hero_talent_level_id = 0, hero_talent_rate = 0, level = 0;
    std::string requirement;
    Dict option1Dict, option2Dict; // by element code; {"credit": …}
    FIELDS(HeroTalentLevelData, DataModelBase, hero_talent_level_id, hero_talent_rate, level, requirement, option1Dict,
           option2Dict)

    Dict tryGetOption1_subDict(int element) const; // item id → quantity
    int tryGetOption2_credit() const;

protected:
    void parse() override;
};

// A talent in a slot of an owned hero
struct UserHeroTalentData {
    int talent_id = 0;
    TalentType talent_type{};
    Dict argsDict;
    int talent_lv = 1;
    std::shared_ptr<const HeroTalentData> heroTalentData; // null for an unknown id
    FIELDS(UserHeroTalentData, NoFields, talent_id, talent_type, argsDict, talent_lv, heroTalentData)

    int group() const { return heroTalentData ? heroTalentData->group : 0; }
    int type() const { return heroTalentData ? heroTalentData->type : 0; }
    int rate() const { return heroTalentData ? heroTalentData->rate : 0; }
    UserHeroTalentData raisedTo(int level) const; // as it will be
    std::string displayValue() const;             // what its description says in numbers
};
