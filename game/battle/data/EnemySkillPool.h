#pragma once
#include "game/battle/data/InGame_SkillData.h"

// One of the skills that an enemy's pool offers.
struct CompleteEnemySkillData {
    int skill_id = 0;
    std::string skillName; // a text key
    SkillRuleList enemySkillDataList;
    int priority = 0; // higher ones win when one is drawn
    std::string asset_key;
    std::string soundAssetBundleInfo_activeSkill;
    int totalTriggered = 0;    // in this mission
    int lastTriggeredTurn = 0; // the mission's turn at that time
    FIELDS(CompleteEnemySkillData, NoFields, skill_id, skillName, enemySkillDataList, priority, asset_key,
           soundAssetBundleInfo_activeSkill, totalTriggered, lastTriggeredTurn)
};

// The skills an enemy chooses from for a number of its actions; then its next pool serves.
struct EnemySkillPool {
    enum class SkillSelectMethod { In_Random, In_Series };
    enum class PoolEvent { Preemptive, Normal };

    SkillSelectMethod selectMethod = SkillSelectMethod::In_Random;
    int duration = 0;                              // actions it serves; -1 endless
    PoolEvent triggerEvent = PoolEvent::Normal;    // Preemptive: also before the first turn
    std::vector<CompleteEnemySkillData> skillList; // in the order of the data
    int currentPhase = 0;                          // actions served; in a series the place of the next skill
    FIELDS(EnemySkillPool, NoFields, selectMethod, duration, triggerEvent, skillList, currentPhase)

    bool isInfinityPool() const { return duration == -1; }

    EnemySkillPool() = default;
    EnemySkillPool(const Dict& pool, const Dict& allSkillDataDict);
};
ENUMERATORS(EnemySkillPool::SkillSelectMethod, In_Random, In_Series)
ENUMERATORS(EnemySkillPool::PoolEvent, Preemptive, Normal)
