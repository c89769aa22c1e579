/*
 * Passes a click on in a fixed order: to those who listen to all clicks, to the area's own kind,
 * to the authored handler, then to the signal. While enabled, the area is in the input's list;
 * despawning drops its listeners.
 */
#include "engine/ui/TouchArea.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/ScrollView.h"

COMPONENT(TouchArea)

Rect TouchArea::box() const {
    if (_boxSize != glm::vec2(0)) return Rect::around(_boxCentre, _boxSize);
    auto* widget = object().component<Widget>();
    return widget ? widget->area() : Rect();
}

bool TouchArea::takesDrags() const {
    return !dragStarts.empty() || !drags.empty();
}

TouchArea* TouchArea::dragTarget() {
    return takesDrags() ? this : ScrollView::forDragOf(object());
}

void TouchArea::click() {
    Ref<TouchArea> self = this; // a click may close the screen
    if (!cover) world().service<Input>().clickedOn(object());
    if (self) onClick();
    // Called through a copy, so the function outlives its area if it destroys it. Hence also the
    // new look at self before each step.
    if (auto authored = self ? authoredClick : nullptr) authored();
    if (self) clicks();
}

std::optional<glm::vec2> TouchArea::fingerAt() const {
    auto* camera = world().service<Cameras>().drawing(object().layer);
    // The layer's camera turns the screen position into a world one; without such a camera there
    // is no answer.
    for (auto& touch : world().service<Input>().touches())
        if (camera && touch.pressed == this) return object().toLocal(camera->screenToWorld({touch.position, 0}));
    return {};
}

void TouchArea::onEnabled() {
    world().service<Input>()._areas.push_back(this);
}
void TouchArea::onDisabled() {
    auto& input = world().service<Input>();
    std::erase(input._areas, this);
    for (auto& touch : input._touches) // it may come back from a pool as something else, which nobody means
        if (touch.pressed == this) touch.held = longPressTime;
}
void TouchArea::onDespawned() {
    clicks.clear();
    presses.clear();
    dragStarts.clear();
    drags.clear();
    dragEnds.clear();
    longPresses.clear();
    holdable = nullptr;
}
