#pragma once
#include "game/battle/data/DamageShield.h"
#include "game/battle/data/InGameSkillEffectData.h"
#include "game/battle/data/State.h"

class InGame_Hero;
class InGame_Enemy;

struct HitPoints {
    std::int64_t maxHp = 0, currentHp = 0;
    std::int64_t beforeDieHp = 0; // held just before the blow that emptied them
    FIELDS(HitPoints, NoFields, maxHp, currentHp, beforeDieHp)
};

// A fighter of a mission: the stats it came with, and what skills have put on it since. Heroes share the hit points of
// their team, an enemy has its own.
class InGame_Character {
public:
    enum class Hero_Pos { Nil, Leader, Member_1, Member_2, Member_3, Friend };
    enum class Enemy_Pos { P_Nil, P_1, P_2, P_3, P_4, P_5 };
    using General_Pos = Enemy_Pos; // a place on either side by its number

    virtual ~InGame_Character() = default;

    std::int64_t hp = 0, attack = 0, critical = 0;
    double exHp = 0, exAttack = 0, exCritical = 0; // on top of those
    double criticalChance = 0;                     // 1: certain
    double defense = 0;
    int level = 0, swallowCount = 0;
    double damageRate = 0, defenseRate = 0;
    int characterType = 0, race = 0;
    std::string asset_key;
    Element element;

    InGameSkillEffectData skillEffectData;
    std::vector<State> stateList;
    std::vector<StateShield> stateShieldList;
    std::vector<DiceCountDamageShield> diceCountDamageShieldList;
    std::vector<BlockCountDamageShield> blockCountDamageShieldList;
    std::vector<CriticalDamageShield> criticalDamageShieldList;
    std::int64_t lastNormalAttackValue = 0;
    int activeSkillUsageCount = 0, passiveSkillUsageCount = 0; // rules that fired
    FIELDS(InGame_Character, NoFields, hp, attack, critical, exHp, exAttack, exCritical, criticalChance, defense, level,
           swallowCount, damageRate, defenseRate, characterType, race, asset_key, element, skillEffectData, stateList,
           stateShieldList, diceCountDamageShieldList, blockCountDamageShieldList, criticalDamageShieldList,
           lastNormalAttackValue, activeSkillUsageCount, passiveSkillUsageCount)

    double realHp() const { return static_cast<double>(hp) + exHp; }
    double realAtk() const { return static_cast<double>(attack) + exAttack; }
    double realCritical() const { return static_cast<double>(critical) + exCritical; }
    double realCriticalChance() const { return criticalChance; }
    double realDefense() const { return defense; }
    double realHp_plus_skillFix() const { return realHp() + static_cast<double>(skillEffectData.hp_fix()); }
    double realAtk_plus_skillFix() const { return realAtk() + static_cast<double>(skillEffectData.attack_fix()); }
    double realCritical_plus_skillFix() const {
        return realCritical() + static_cast<double>(skillEffectData.critical_fix());
    }
    double realCriticalChance_plus_skillFix() const {
        return realCriticalChance() + skillEffectData.criticalChance_fix();
    }
    double realDefense_plus_skillFix() const {
        return realDefense() + static_cast<double>(skillEffectData.defense_fix());
    }

    std::int64_t maxHp() const { return hitPoints().maxHp; }
    std::int64_t currentHp() const { return hitPoints().currentHp; }
    std::int64_t beforeDieHp() const { return hitPoints().beforeDieHp; }
    bool alive() const { return currentHp() > 0; }
    // After a change of the stats. Proportional: the same share of the new maximum is left. Who has fallen stays so.
    virtual void updateHpMaxAndCurrent(bool proportional) = 0;
    virtual void updateCurrentHp(std::int64_t diff) = 0;       // between 0 and the maximum
    virtual void updateCurrentAssignedHp(std::int64_t hp) = 0; // as given

    bool isInState(State::StateType type) const;
    bool isInStateShield(State::StateType type) const;

    virtual General_Pos general_pos() const = 0;
    virtual InGame_Hero* asHero() { return nullptr; }
    virtual const InGame_Hero* asHero() const { return nullptr; }
    virtual InGame_Enemy* asEnemy() { return nullptr; }
    virtual const InGame_Enemy* asEnemy() const { return nullptr; }

    std::string getDebugName() const; // Hero_P_1, Enemy_P_3
    // Names an attack by the places of both; none counts as an empty name.
    static std::string getAttacker_Taget_Signature(const InGame_Character* attacker, const InGame_Character* target);

protected:
    InGame_Character() = default;
    InGame_Character(const InGame_Character&) = default;
    InGame_Character& operator=(const InGame_Character&) = default;
    virtual const HitPoints& hitPoints() const = 0;
};
ENUMERATORS(InGame_Character::Hero_Pos, Nil, Leader, Member_1, Member_2, Member_3, Friend)
ENUMERATORS(InGame_Character::Enemy_Pos, P_Nil, P_1, P_2, P_3, P_4, P_5)
