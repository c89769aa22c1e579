#pragma once
#include "engine/anim/Tween.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/TouchArea.h"
#include "game/battle/data/InGame_Enemy.h"
#include "game/battle/view/display/EffectMark.h"
#include "game/battle/view/display/ShieldInfo.h"

// What an enemy shows above its head: its hit points, its element, the rounds until it strikes, statuses and shields.
class InfoContainer : public Component {
public:
    void init(const InGame_Enemy& enemy);
    Routine updateHpBarMaxAndCurrent(std::int64_t max, std::int64_t current);
    Routine updateHpBarValue(std::int64_t change);
    std::int64_t currentHp() const { return _currentHp; } // as shown
    void updateStateUI(const std::vector<State>& states);
    void updateShieldUI(std::vector<ShieldInfo> infos);
    void updateCountDownUI(int rounds);
    void updateSelectedArrowEnabled(bool enabled) { selectArrow->setActive(enabled); }
    void fade(bool in);
    const std::vector<ShieldInfo>& shieldInfoList() const { return _shields; }

    Ref<ProgressBar> hpBar;
    Ref<Sprite> element, countBack;
    Ref<Label> countDown;
    std::vector<Ref<Object>> stateSlots, shieldSlots;
    OptionalRef<Grid> signs; // what lies in these slots; a boss has room for all of them
    Ref<Object> selectArrow;
    Ref<TouchArea> shields; // a look at them is no look at the enemy
    FIELDS(InfoContainer, NoFields, hpBar, element, countBack, countDown, stateSlots, shieldSlots, signs, selectArrow,
           shields)

protected:
    void onDespawned() override;

private:
    Tween showHp(float duration);
    void closeUpSigns();

    std::int64_t _maxHp = 0, _currentHp = 0;
    EffectMarks _states, _shieldMarks;
    std::vector<ShieldInfo> _shields;
};
