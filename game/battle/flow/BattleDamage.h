#pragma once
#include "game/battle/flow/BattleDisplay.h"
#include "game/battle/skills/SkillSys_Controller.h"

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
    InGameData& _run;
    SkillSys_Controller& _skills;
};
