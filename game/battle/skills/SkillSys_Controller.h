#pragma once
#include "game/battle/data/InGameData.h"
#include "game/battle/skills/SkillController_CallBack.h"

struct ISkillCondition_DataRequred;
struct SkillPass;
struct TargetContext;

// Something happened that skills may answer.
struct SkillEvent {
    TriggerEvent type;
    const InGameAttackData* inGameAttackData = nullptr;
    const ComboBlock::List* comboBlockList = nullptr;
    InGame_Character* skillTriggeringCharacter = nullptr;
};

// Decides what skills do: changes the run's records at once and hands back what shows it. It keeps nothing between two
// calls, so previews may make their own; the skills that answer a skill's damage must go through the same one.
class SkillSys_Controller {
public:
    SkillSys_Controller(InGameData& inGameData, SkillController_CallBack& battle)
        : _inGameData(inGameData),
          _battle(battle) {}

    // All passive skills that answer the event, and those that answer what these do
    std::vector<Routine> checkIfPassiveSkillTrigger(const SkillEvent& event);

    // Would the hero's active skill find something to act on?
    bool checkIfHeroActiveSkillReady(InGame_Hero& hero);
    SkillEffectOutput checkIfHeroActiveSkillTrigger(InGame_Hero& hero); // empty if nothing fired
    // OnEnemyPreemptive or OnEnemyNormal: shows the skill that the enemy uses; none if it attacks as usual.
    std::optional<Routine> checkIfEnemyActiveSkillTrigger(TriggerEvent event, InGame_Enemy& enemy);

private:
    void runPass(const SkillEvent& event, SkillPass& pass);
    void checkIfSkillTrigger(const InGame_SkillData& rule, bool isPassiveSkill, const TargetContext& context,
                             ISkillCondition_DataRequred* conditionData, SkillPass& pass);

    InGameData& _inGameData;
    SkillController_CallBack& _battle;
    std::vector<std::string> _firing; // rules at work: none answers what it is doing itself, but for deaths
};
