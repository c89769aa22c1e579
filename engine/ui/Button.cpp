#include "engine/ui/Button.h"

COMPONENT(Button)

void Button::onCreated() {
    show(false);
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
}

void Button::show(bool pressed) {
    if (std::exchange(_pressed, pressed) != pressed)
        object().setScale(object().scale() * (pressed ? _pressedScale : 1 / _pressedScale));
    constexpr Colour off{0.55f, 0.55f, 0.6f, 1}, down{0.85f, 0.85f, 0.85f, 1};
    if (auto* widget = object().component<Widget>()) widget->setTint(!touchable() ? off : pressed ? down : Colour{});
}
