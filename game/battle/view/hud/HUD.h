#pragma once
#include "engine/ui/Toggle.h"
#include "game/battle/view/hud/ComboCounter.h"
#include "game/battle/view/hud/DiceTimer.h"
#include "game/battle/view/hud/RunHUD.h"
#include "game/battle/view/hud/ShieldInfoPopupController.h"

class BattleView;

// Everything that lies over a battle: the run, and what only battles have, such as timer, combo, the look at the
// enemies and the use of skills.
class HUD : public RunHUD {
public:
    void setupUI(BattleView& battle);

    void comboUp(int blockSize);
    void hideCombo() { comboContainer->resetCounter(); }
    void showAutoMode(); // which a defeat ends

    Ref<Button> remainEnemyBtn;
    Ref<Toggle> speedToggle, autoMoveToggle;
    Ref<ComboCounter> comboContainer;
    Ref<DiceTimer> diceTimer;
    Ref<ShieldInfoPopupController> shieldInfo;
    FIELDS(HUD, RunHUD, remainEnemyBtn, speedToggle, autoMoveToggle, comboContainer, diceTimer, shieldInfo)

protected:
    void onFrame() override;
    bool opensSkills() const override;
    bool playerActs() const override;
    bool mayTrigger(InGame_Hero& hero) const override;
    void showTriggerNode(UI_HeroInfoNode& node) override;
    void showReady(InGame_Hero& hero, int countDown) override;
    bool keepsSkillOpen(const Object& hit) const override;
    void settingsChanged() override;

private:
    void onSkillTriggerNodeClick();

    BattleView* _battle = nullptr;
    bool _letGo = false, _asksForEnemy = false; // a skill has turned to the enemies
};
