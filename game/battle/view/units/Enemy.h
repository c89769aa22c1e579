#pragma once
#include "engine/ui/Button.h"
#include "game/battle/view/display/InfoContainer.h"
#include "game/battle/view/units/BattleUnit.h"

// An enemy with its values above its head. A tap makes it the heroes' target; a long look shows its shields.
class Enemy : public BattleUnit {
public:
    void setupSpineObj(const std::string& assetKey, int displaySize) override;
    Routine damaged(UnitHit hit) override;

    InGame_Enemy& enemy() const { return *character().asEnemy(); }
    InfoContainer& info() const { return *_infoContainer; }
    void showTargeted(); // as its record says

    Routine tryDestroy(); // falls if it has no hit points left and nothing more to do
    Routine revival();
    Routine runEnemySkillPreprocess(std::string skillName); // the camera looks at it, and its skill is named

private:
    Routine destroy();
    Routine doBossEscape();
    void setTouchable(bool touchable) { _touchWidget->setTouchable(touchable); }

    Ref<InfoContainer> _infoContainer;
    Ref<TouchArea> _touchWidget;
    Ref<Object> _targetMarker;
    int _displaySize = 1;
    bool _down = false;
};
