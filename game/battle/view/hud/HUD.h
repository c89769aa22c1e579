#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Toggle.h"
#include "game/battle/view/hud/ComboCounter.h"
#include "game/battle/view/hud/DiceTimer.h"
#include "game/battle/view/hud/ShieldInfoPopupController.h"
#include "game/battle/view/hud/TeamEffects.h"
#include "game/battle/view/hud/UI_HeroInfoNode.h"

class BattleView;
struct InGameData;
struct InGameGlobalAuraEffectData;
struct InGameGlobalSkillEffectData;

// Everything that lies over the battle: the team's row with its skills, its hit points, how far the mission is, timer,
// combo, and the way to the pause. It shows the run as it is and decides nothing.
class HUD : public Component {
public:
    void setupUI(BattleView& battle);
    void enableInput(bool enabled) { _inputEnabled = enabled; }

    // --- The mission
    Routine updateTopBarUI(bool tweening);
    // What skills have changed for the whole battle, and for each side
    void updateGlobalEffects(const InGameGlobalSkillEffectData& effects, const InGameGlobalAuraEffectData& auras);
    void updateTrapState();

    // --- The team
    Routine updateHpBarMaxAndCurrent(std::int64_t max, std::int64_t current);
    Routine updateHpBar(std::int64_t change);
    void updateHeroState(InGame_Hero& hero, const std::vector<State>& states);
    Routine updateHeroActiveSkillCD(InGame_Hero& hero, int targetValue);
    Routine changeHeroActiveSkillCD(InGame_Hero& hero, int targetValue); // by a skill
    Routine updateHeroActiveSkillSealCD(InGame_Hero& hero, int turns);
    void playHeroCDUpFx(); // the skills charge

    // --- Blocks
    void comboUp(int blockSize);
    void hideCombo() { comboContainer->resetCounter(); }

    glm::vec3 rewardAnchor() const { return chestSign->worldPosition(); }
    glm::vec3 trapAnchor() const { return trapStateEffectNode->object().worldPosition(); }

    Ref<Button> menuButton, remainEnemyBtn;
    Ref<Label> battleValueLabel, chestValueLabel, challengeValueLabel, hpValueLabel, poisonTurns;
    Ref<Grid> teamEffects, enemyEffects;
    Ref<Object> chestSign, challenge, heroRow, poisonSign, elementTips, hpBarHudAnchor;
    Ref<Panel> team;
    Ref<ProgressBar> hpBar;
    Ref<Toggle> speedToggle;
    Ref<ComboCounter> comboContainer;
    Ref<DiceTimer> diceTimer;
    Ref<UI_HeroActiveSkillTriggerNode> heroActiveSkillTrigger;
    Ref<UI_TrapStateEffectNode> trapStateEffectNode;
    Ref<ShieldInfoPopupController> shieldInfo;
    std::vector<Ref<Object>> heroInfoContainerList;
    std::vector<Ref<UI_GlobalEffectNode>> globalEffectList;
    std::vector<Ref<UI_AuraEffectNode>> heroBuffList, heroNerfList, enemyBuffList, enemyNerfList;
    FIELDS(HUD, NoFields, menuButton, remainEnemyBtn, battleValueLabel, chestValueLabel, challengeValueLabel,
           hpValueLabel, poisonTurns, teamEffects, enemyEffects, chestSign, challenge, heroRow, poisonSign, elementTips,
           hpBarHudAnchor, team, hpBar, speedToggle, comboContainer, diceTimer, heroActiveSkillTrigger,
           trapStateEffectNode, shieldInfo, heroInfoContainerList, globalEffectList, heroBuffList, heroNerfList,
           enemyBuffList, enemyNerfList)

protected:
    void onFrame() override;

private:
    UI_HeroInfoNode& nodeOf(InGame_Hero& hero) const;
    void showTriggerNode(UI_HeroInfoNode& node); // opens its skill, or closes it
    void closeTriggerNode();
    bool mayTrigger(InGame_Hero& hero) const;
    void onSkillTriggerNodeClick();
    void onClickAnywhere(const Object& hit);
    void onMenuBtnClick();
    void followFinger();
    Routine pause();
    void showHitPoints();
    void showReady(InGame_Hero& hero, int countDown);
    void closeUpEffects();
    void showElementTips();

    BattleView* _battle = nullptr;
    std::vector<Ref<UI_HeroInfoNode>> _heroInfoNodes; // by the heroes' places
    std::int64_t _maxHp = 0, _currentHp = 0;
    bool _inputEnabled = false, _paused = false, _letGo = false;
};
