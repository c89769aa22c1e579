/*
 * Clicks again, when asked, after a pause that shrinks the longer the press lasts.
 */
#include "game/features/growth/UI_UpgradeHero.h"

#include "engine/scene/World.h"

#include <cmath>

COMPONENT(UI_UpgradeHero)

void UI_UpgradeHero::onPress(bool pressed) {
    Button::onPress(pressed);
    if (pressed) _pressedAt = _lastUpgrade = world().clock.unscaled();
}

void UI_UpgradeHero::CallbackIfReachedTime() {
    double now = world().clock.unscaled(), held = now - _pressedAt;
    // With extraUpgradeDelay at 0.4, 0.5 seconds at first, 0.18 after two.
    if (now - _lastUpgrade <= minUpgradeDelay + extraUpgradeDelay / (std::pow(held, speed) + 1)) return;
    _lastUpgrade = now;
    click();
}
