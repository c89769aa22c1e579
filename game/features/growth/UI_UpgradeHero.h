#pragma once
#include "engine/ui/Button.h"

// The button of the next level. A press is one tap, however long it lasts; it could also repeat, the faster the longer
// it is held, if somebody asked it in each frame.
class UI_UpgradeHero : public Button {
public:
    void CallbackIfReachedTime();
    double minUpgradeDelay = 0.1, extraUpgradeDelay = 0, speed = 2;

protected:
    void onPress(bool pressed) override;

private:
    double _pressedAt = 0, _lastUpgrade = 0; // unscaled time
};
