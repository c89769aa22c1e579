/*
 * Flies a marker onto a star and off again, and raises OnUnFocus at the end. Focus runs the whole
 * course as the routine "focus"; UnFocus cuts it short, with or without the flight off.
 */
#include "game/features/constellation/UI_StarFocusMarker.h"

COMPONENT(UI_StarFocusMarker)

void UI_StarFocusMarker::onCreated() {
    followTarget->onScreen.add(this, [this](bool visible) {
        // A flight off started by UnFocus has no name, so leaving the screen during it doesn't
        // raise OnUnFocus a second time.
        if (!visible && runsRoutine("focus")) UnFocus(false);
    });
}

Tween UI_StarFocusMarker::fly(float alpha, float degrees, float scale) {
    constexpr float duration = 0.2f;
    return sequence()
        .append(fadeTo(*markerSprite, alpha, duration))
        .join(turnTo(markerSprite->object(), {0, 0, degrees}, duration))
        .join(scaleTo(markerSprite->object(), {scale, scale, 1}, duration));
}

void UI_StarFocusMarker::Focus(Object& star) {
    followTarget->target = &star;
    followTarget->follow();
    start(focus(), "focus");
}

Routine UI_StarFocusMarker::focus() {
    markerSprite->setAlpha(0);
    markerSprite->object().setRotation(glm::angleAxis(glm::radians(-45.0f), glm::vec3(0, 0, 1)));
    markerSprite->object().setScale({2, 2, 1});
    // Not awaited, so the second below includes the flight of 0.2: the marker rests for about 0.8
    // seconds.
    fly(1, 0, 1);
    co_await seconds(1);
    co_await flyOff();
}

Routine UI_StarFocusMarker::flyOff() {
    co_await fly(0, 45, 2);
    OnUnFocus(*this);
}

void UI_StarFocusMarker::UnFocus(bool animate) {
    stopRoutine("focus");
    if (animate && active())
        start(flyOff());
    else
        OnUnFocus(*this);
}
