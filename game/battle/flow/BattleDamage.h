#pragma once
#include "game/battle/flow/BattleDisplay.h"
#include "game/battle/skills/SkillSys_Controller.h"

#include <set>

// The rules of damage. Every operation changes hit points at once and hands back what there is to show.
class BattleDamage {
public:
    BattleDamage(InGameData& inGameData, SkillSys_Controller& skills) : _run(inGameData), _skills(skills) {}

    // A hero strikes everybody at once with a block of more than 5 dice, or while a skill says so.
    bool checkIfFullStrike(const ComboBlock::List& comboBlockList) const;

    // --- Heroes, from the blocks that a turn has cleared
    void initEachHeroAttackByTalentResult(const ComboBlock::List& comboBlockList); // who attacks without a block
    int initEachHeroCriticalResult(const ComboBlock::List& comboBlockList);        // how many attackers are critical
    AttackValues attackValuesOfLastBlock(const ComboBlock::List& comboBlockList) const; // of the heroes that it charges
    AttackValues attackValues(const ComboBlock::List& comboBlockList) const;            // of all who will attack
    AttackRound calculateHeroDamage_Final(const ComboBlock::List& comboBlockList);

    // --- Enemies: who uses a skill this round, and what the others do
    struct EnemyRound {
        std::vector<Routine> skills; // shows them, in the enemies' order
        AttackRound attacks;
    };
    EnemyRound calculateEnemyDamage_Final();

    MakeDamageData calculateActiveSkillDamage(const SkillDamage& damage);

    // --- Round end: statuses count down, and poison takes its toll.
    struct StateRound {
        AttackRound onHeroes, onEnemies;
    };
    StateRound calculateStateDamage_With_UpdateStateCD();

private:
    bool attacks(const InGame_Hero& hero, const ComboBlock::List& ownBlocks) const;
    bool rollCritical(const InGame_Character& attacker);
    double criticalFactor(const InGame_Character& attacker) const;
    std::int64_t damageOn(const InGame_Enemy& enemy, const InGame_Hero& hero, const ComboBlock::List& ownBlocks,
                          const ComboBlock::List& allBlocks) const;
    InGameAttackData::AttackDetail normalAttack(const InGame_Enemy& enemy, const InGame_Hero& hero);
    void poison(InGame_Character& victim, const State& state, AttackRound& round);
    template <class Shown>
    void strike(InGame_Character& target, std::int64_t damage, const InGameAttackData& attack,
                InGame_Character* skillTriggeringCharacter, const std::string& signature, Shown& shown);

    InGameData& _run;
    SkillSys_Controller& _skills;
    std::set<const InGame_Character*> _attacksByTalent, _critical; // the results of this turn
};
