#pragma once
#include "engine/ui/Label.h"
#include "game/battle/view/units/BattleUnit.h"

// A hero of the team, with the number above it that grows while the player clears blocks of its element.
class Hero : public BattleUnit {
public:
    void setupSpineObj(const std::string& assetKey, int displaySize) override;

    bool updateAttackValueLabel(std::int64_t value); // false if it shows that already
    void fadeOutAttackValueLabel();
    void showActiveSkillReady(bool ready);

protected:
    Routine updateHpBar(std::int64_t change) override;

private:
    std::int64_t _attackValue = 0, _wantedValue = 0; // as shown, and where it counts to
    Ref<Label> _atkValueLabel;
    Ref<FXLManager> _activeSkillReady;
};
