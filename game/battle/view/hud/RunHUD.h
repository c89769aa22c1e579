#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/ProgressBar.h"
#include "game/battle/flow/MissionControl.h"
#include "game/battle/view/hud/TeamEffects.h"
#include "game/battle/view/hud/UI_HeroInfoNode.h"

struct InGameData;
struct InGameGlobalAuraEffectData;
struct InGameGlobalSkillEffectData;

// What lies over a mission, in its battles and on its map: how far it is, the team's hit points, the heroes with what
// their skills still need and with their states, what skills have changed for all, and the way to the pause. It shows
// the run as it is and decides nothing.
class RunHUD : public Component {
public:
    void showRun(InGameData& run, MissionControl& mission); // both outlive it
    void enableInput(bool enabled) { _inputEnabled = enabled; }

    // --- The mission
    Routine updateTopBarUI(bool tweening);
    // What skills have changed for the whole battle, and for each side
    void updateGlobalEffects(const InGameGlobalSkillEffectData& effects, const InGameGlobalAuraEffectData& auras);
    void updateTrapState();

    // --- The team
    Routine updateHpBarMaxAndCurrent(std::int64_t max, std::int64_t current);
    void showChange(std::int64_t change); // as a number; a gain's comes with the bar
    Routine updateHpBar(std::int64_t change);
    void updateHeroState(InGame_Hero& hero, const std::vector<State>& states);
    Routine updateHeroActiveSkillCD(InGame_Hero& hero, int targetValue);
    Routine changeHeroActiveSkillCD(InGame_Hero& hero, int targetValue); // by a skill
    Routine updateHeroActiveSkillSealCD(InGame_Hero& hero, int turns);
    void playHeroCDUpFx(); // the skills charge

    glm::vec3 rewardAnchor() const { return chestSign->worldPosition(); }
    glm::vec3 trapAnchor() const { return trapStateEffectNode->object().worldPosition(); }

    Ref<Button> menuButton;
    Ref<Label> battleValueLabel, chestValueLabel, challengeValueLabel, hpValueLabel, poisonTurns;
    Ref<Grid> teamEffects, enemyEffects;
    Ref<Object> chestSign, challenge, poisonSign, elementTips, hpBarHudAnchor;
    Ref<Panel> team;
    Ref<ProgressBar> hpBar;
    Ref<UI_HeroActiveSkillTriggerNode> heroActiveSkillTrigger;
    Ref<UI_TrapStateEffectNode> trapStateEffectNode;
    std::vector<Ref<Object>> heroInfoContainerList; // by the heroes' places
    std::vector<Ref<UI_GlobalEffectNode>> globalEffectList;
    std::vector<Ref<UI_AuraEffectNode>> heroBuffList, heroNerfList, enemyBuffList, enemyNerfList;
    FIELDS(RunHUD, NoFields, menuButton, battleValueLabel, chestValueLabel, challengeValueLabel, hpValueLabel,
           poisonTurns, teamEffects, enemyEffects, chestSign, challenge, poisonSign, elementTips, hpBarHudAnchor, team,
           hpBar, heroActiveSkillTrigger, trapStateEffectNode, heroInfoContainerList, globalEffectList, heroBuffList,
           heroNerfList, enemyBuffList, enemyNerfList)

protected:
    void onFrame() override; // the back key

    // --- A tap on a hero tells his skill; in a battle it may be used there.
    virtual bool opensSkills() const { return true; }
    virtual bool playerActs() const { return false; } // with skills, so that "GO!" shines
    virtual bool mayTrigger(InGame_Hero&) const { return false; }
    virtual void showTriggerNode(UI_HeroInfoNode& node); // opens its skill, or closes it
    virtual void showReady(InGame_Hero&, int /*countDown*/) {}
    virtual bool keepsSkillOpen(const Object& hit) const; // a tap elsewhere closes it
    virtual void settingsChanged() { showElementTips(); } // in the pause
    void closeTriggerNode() { heroActiveSkillTrigger->hide(); }

    bool _inputEnabled = false;

private:
    UI_HeroInfoNode& nodeOf(InGame_Hero& hero) const;
    void onMenuBtnClick();
    Routine pause();
    void showHitPoints();
    void arrangeEffects();
    void showElementTips();

    InGameData* _run = nullptr;
    MissionControl* _mission = nullptr;
    std::vector<Ref<UI_HeroInfoNode>> _heroInfoNodes;
    std::int64_t _maxHp = 0, _currentHp = 0;
    bool _paused = false, _calling = false;
};
