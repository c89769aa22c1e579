#pragma once
#include "game/battle/data/InGameData.h"
#include "game/battle/skills/SkillController_CallBack.h"

// Something happened that skills may answer.
struct SkillEvent {
    TriggerEvent type;
    const InGameAttackData* inGameAttackData = nullptr;
    const ComboBlock::List* comboBlockList = nullptr;
    InGame_Character* skillTriggeringCharacter = nullptr;
};

// Decides what skills do: changes the run's records at once and hands back what shows it. It keeps nothing between two
// calls, so it may be made wherever a run needs it.
class SkillSys_Controller {
public:
    SkillSys_Controller(InGameData& inGameData, SkillController_CallBack& battle)
        : _inGameData(inGameData),
          _battle(battle) {}

    // All passive skills that answer the event, and those that answer what these do.
    void checkIfPassiveSkillTrigger(const SkillEvent& event, SkillEffectOutput& output);
    std::vector<Routine> checkIfPassiveSkillTrigger(const SkillEvent& event); // the routines alone

    // Would the hero's active skill find something to act on?
    bool checkIfHeroActiveSkillReady(InGame_Hero& hero);
    void checkIfHeroActiveSkillTrigger(InGame_Hero& hero, std::function<void()> onActiveSkillTriggerDone);
    // OnEnemyPreemptive or OnEnemyNormal: true if the enemy uses a skill; what plays it is added to the list.
    bool checkIfEnemyActiveSkillTrigger(TriggerEvent event, InGame_Enemy& enemy, std::vector<Routine>& routines);

private:
    InGameData& _inGameData;
    SkillController_CallBack& _battle;
};
