#pragma once
#include "game/battle/data/InGameAttackData.h"
#include "game/battle/data/InGameData.h"

class SkillController_CallBack;

// The moment in which an owner's rules are tested. What there is none of is null, and conditions that need it fail.
struct ISkillCondition_DataRequred {
    InGame_Character* skillOwningCharacter = nullptr;
    InGame_Character* skillTriggeringCharacter = nullptr; // who caused the event
    const ComboBlock::List* comboBlockList = nullptr;     // cleared in this turn
    SkillController_CallBack& skillControllerCallBack;
    const InGameData& inGameData;
    const InGameAttackData* inGameAttackData = nullptr;
    std::vector<int> successTriggeredSkillId = {};                  // the owner's rules that fired in this pass
    const CompleteEnemySkillData* completeEnemySkillData = nullptr; // the skill of a pool that the rules belong to
};

bool checkIfAllConditionsIsPassed(const std::vector<Condition>& conditions, const ISkillCondition_DataRequred& moment);
