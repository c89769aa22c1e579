/*
 * Turns button presses and finger positions into direction signals.
 */
#include "game/battle/view/board/Pads.h"

COMPONENT(GamePadController)
COMPONENT(AnalogStickController)

void AnalogStickController::onPress(bool pressed) {
    if (pressed)
        follow();
    else
        touchPoint->setPosition({0, 0, 0});
}

// A finger 300 to the right puts the knob at 120 and sends (1, 0), so listeners learn nothing of
// the distance.
void AnalogStickController::follow() {
    constexpr float reach = 120;
    auto finger = fingerAt();
    float length = finger ? glm::length(*finger) : 0;
    if (length == 0) return; // the very centre has no direction
    glm::vec2 direction = *finger / length;
    touchPoint->setPosition({direction * std::min(length, reach), 0});
    onAnalogMove(direction);
}
