/*
 * Pressing notes the time and starts the calls in each frame; release, disabling or stop() ends
 * both together, so onFrame can rely on a noted time.
 */
#include "game/ui/widgets/UI_KeepPressingButton.h"

#include "engine/scene/World.h"

COMPONENT(UI_KeepPressingButton)

void UI_KeepPressingButton::onPress(bool pressed) {
    Button::onPress(pressed);
    if (!pressed) return stop();
    _pressedAt = world().clock.unscaled();
    callEachFrame();
}

void UI_KeepPressingButton::stop() {
    _pressedAt.reset();
    callEachFrame(false);
}

void UI_KeepPressingButton::onFrame() {
    if (world().clock.unscaled() - *_pressedAt > longPressTime) OnUpgradeTick();
}

void UI_KeepPressingButton::onDisabled() {
    Button::onDisabled();
    stop();
}
