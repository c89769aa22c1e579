/*
 * Plays the unfolding and folding as tween sequences that share this object as their id, so that
 * starting one stops the other. Showing raises the panel first and then spreads the buttons;
 * hiding goes the opposite way. The panel's active state tells whether it shows, and it stays on
 * until the folding ends.
 */
#include "game/ui/widgets/UI_DropUpButton.h"

#include "engine/anim/Tween.h"
#include "engine/scene/World.h"

COMPONENT(UI_DropUpButton)

namespace {
constexpr float duration = 0.1f; // of the panel's way, and then of the buttons'
constexpr glm::vec3 low{0, 100, 0}, high{0, 180, 0};
} // namespace

void UI_DropUpButton::onCreated() {
    // Taken before any unfolding moves the buttons to the anchor; the places match childButtonList
    // by index.
    for (auto& button : childButtonList) _places.push_back(button->position());
}
void UI_DropUpButton::toggle() {
    if (_unfolding) return;
    isShowing() ? hide() : show();
}

void UI_DropUpButton::show() {
    // A folding left running would switch the panel off at its end.
    world().service<Tweens>().stop(this);
    _unfolding = true;
    panel->object().setPosition(low);
    panel->setAlpha(0.5f);
    panel->object().setActive(true);
    for (auto& button : childButtonList) button->setPosition(startAnchor->position());
    auto unfold = sequence().id(this).target(object());
    unfold.append(moveTo(panel->object(), high, duration)).join(fadeTo(*panel, 1, duration));
    for (std::size_t i = 0; i < _places.size(); ++i)
        unfold.insert(duration, moveTo(*childButtonList[i], _places[i], duration));
    unfold.onEnd([this] {
        _unfolding = false;
        toggleShowCompleteCallBack(*this);
    });
}

void UI_DropUpButton::hide() {
    world().service<Tweens>().stop(this);
    // Hiding may interrupt an unfolding, and toggle would ignore presses as long as this stayed
    // set.
    _unfolding = false;
    toggleHideCompleteCallBack(*this);
    auto fold = sequence().id(this).target(object());
    for (auto& button : childButtonList) fold.insert(0, moveTo(*button, startAnchor->position(), duration));
    fold.insert(duration, moveTo(panel->object(), low, duration)).insert(duration, fadeTo(*panel, 0.5f, duration));
    fold.onEnd([this] { panel->object().setActive(false); });
}
