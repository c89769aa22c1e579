#pragma once
#include "engine/ui/Button.h"
#include "game/battle/view/display/InfoContainer.h"
#include "game/battle/view/units/BattleUnit.h"

// An enemy with its values above its head. A tap makes it the heroes' target; a look at its shields says what they ask
// for.
class Enemy : public BattleUnit {
public:
    void setupSpineObj(const std::string& assetKey, int displaySize) override;
    Routine damaged(UnitHit hit) override;

    InGame_Enemy& enemy() const { return *character().asEnemy(); }
    InfoContainer& info() const { return *_infoContainer; }
    void showTargeted(); // as its record says

    // Falls if it has no hit points left, and has been shown to lose all of them.
    Routine tryDestroy();
    bool isDown() const { return _down; }
    void updateStateFx(const std::vector<State>& states) override;
    Routine revival();
    Routine runEnemySkillPreprocess(std::string skillName); // the camera looks at it, and its skill is named

protected:
    Routine updateHpBar(std::int64_t change) override { return _infoContainer->updateHpBarValue(change); }

private:
    Routine destroy();
    Routine doBossEscape();
    void setTouchable(bool touchable) { _touchWidget->setTouchable(touchable); }

    Ref<InfoContainer> _infoContainer;
    Ref<TouchArea> _touchWidget;
    Ref<Object> _targetMarker;
    std::string _assetKey; // of the figure, which a story may have changed
    int _displaySize = 1;
    bool _down = false;
};
