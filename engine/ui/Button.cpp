/*
 * Shows a press by shrinking and darkening the object, and lets it spring back on release.
 * Presses, switching off and disabling all go through show(), which picks the tint and starts the
 * glide.
 */
#include "engine/ui/Button.h"

#include "engine/scene/World.h"

COMPONENT(Button)

void Button::onCreated() {
    show(false);
}

Rect Button::box() const {
    Rect own = TouchArea::box();
    // At factor 0.93 a box 100 wide becomes about 107.5, which the shrunken scale turns into 100
    // again.
    return {own.min / _factor, own.max / _factor};
}

void Button::setTouchable(bool touchable) {
    TouchArea::setTouchable(touchable);
    show(_pressed && touchable);
}

void Button::onPress(bool pressed) {
    show(pressed);
}

void Button::onDisabled() {
    TouchArea::onDisabled();
    show(false);
    resize(1);
}

void Button::show(bool pressed) {
    if (std::exchange(_pressed, pressed) != pressed && active()) {
        // The old glide ends first, or both would set the scale; the new one starts from the
        // factor reached so far.
        _gliding.stop();
        _gliding = start(pressed ? glide(_pressedScale, 0.05, Ease::OutQuad) : glide(1, 0.2, Ease::OutBack));
    }
    constexpr Colour off{0.55f, 0.55f, 0.6f, 1}, down{0.88f, 0.88f, 0.88f, 1};
    if (auto* widget = object().component<Widget>()) widget->setTint(!touchable() ? off : pressed ? down : Colour{});
}

Routine Button::glide(float to, double duration, Ease ease) {
    float from = _factor;
    for (double time = 0; time < duration;) {
        co_await nextFrame();
        time += world().clock.unscaledFrameTime(); // a paused game has buttons too
        resize(from + (to - from) * eased(ease, static_cast<float>(std::min(time / duration, 1.0))));
    }
}

void Button::resize(float factor) {
    // Changes the scale by the ratio to the last factor, so a scale set by others is kept.
    object().setScale(object().scale() * (factor / _factor));
    _factor = factor;
}
