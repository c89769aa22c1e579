/*
 * Bar and slider show their value by setting the foreground's width to a share of the width it had
 * on creation. That width is therefore read before the first show(), which already changes it.
 */
#include "engine/ui/ProgressBar.h"

#include "engine/scene/World.h"

#include <cmath>

COMPONENT(ProgressBar)
COMPONENT(Slider)

namespace {
void fillTo(Widget& foreground, float fullWidth, float part) {
    if (fullWidth == 0) return; // a parent sets the value before the bar knows its width
    part = std::clamp(part, 0.f, 1.f);
    foreground.setSize({fullWidth * part, foreground.size().y});
    foreground.setTint({1, 1, 1, part > 0 ? 1.f : 0.f}); // the borders of an empty bar would still show
}
} // namespace

void ProgressBar::onCreated() {
    _fullWidth = foreground->size().x;
    show();
}
void ProgressBar::setValue(float value) {
    if (value == _value) return;
    _value = value;
    show();
}
void ProgressBar::show() {
    // With a least share of 0.2, a value of 0.5 fills 0.6 of the bar, while 0 still leaves it
    // empty.
    fillTo(*foreground, _fullWidth, _value > 0 ? _least + (1 - _least) * _value : 0);
}

void Slider::onCreated() {
    _fullWidth = foreground->size().x;
    show();
}
void Slider::onDespawned() {
    TouchArea::onDespawned();
    changed.clear();
}

void Slider::setValue(float value, bool notify) {
    value = std::clamp(value, 0.f, 1.f);
    // Five steps leave four gaps: 0.6 becomes 2.4, rounds to 2 and gives 0.5. Comparing after this
    // keeps a drag within one step from notifying.
    if (_steps > 1) value = std::round(value * static_cast<float>(_steps - 1)) / static_cast<float>(_steps - 1);
    if (value == _value) return;
    _value = value;
    show();
    if (notify) changed(_value);
}

void Slider::show() {
    fillTo(*foreground, _fullWidth, _value);
    if (thumb) thumb->setPosition({bar().min.x + bar().size().x * _value, thumb->position().y, 0});
}

void Slider::onPress(bool) { // a tap sets it when the finger leaves
    follow();
}
void Slider::onDrag(glm::vec2) {
    follow();
}

void Slider::follow() {
    // A finger beyond either end gives a share outside 0 to 1, which setValue clamps.
    if (auto finger = fingerAt()) setValue((finger->x - bar().min.x) / bar().size().x);
}
