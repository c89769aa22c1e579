/*
 * Keeps widgets in touch with the panel that draws them and places them by their anchors. Changes
 * of look or size mark the panel's picture as stale, while enabling, disabling and moving in the
 * tree change its structure. Anchored widgets are placed anew after each frame, leaders before
 * followers, and the result goes through setSize, so an unchanged size is reported to nobody. The
 * last function measures whole subtrees for other code.
 */
#include "engine/ui/Widget.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/Panel.h"

void Widget::setSize(glm::vec2 size) {
    if (size == _size) return;
    _size = size;
    changed();
    onResized();
    sizeChanged();
    object().contentChanged(false);
}

void Widget::changed() {
    if (_panel) _panel->pictureChanged();
}

Colour Widget::shownTint() const {
    Colour tint;
    // Of each widget's own colour only the alpha is handed down; red, green and blue stay with
    // that widget.
    for (auto* widget = this; widget; widget = widget->_above) tint = tint * widget->_tint.faded(widget->_colour.a);
    return tint;
}

void Widget::onEnabled() {
    _panel = object().componentAbove<Panel>();
    if (_panel) _panel->structureChanged();
    if (_anchors.any()) followAnchors();
}
void Widget::onDisabled() {
    if (_panel) _panel->structureChanged();
}
void Widget::onMovedInTree() {
    if (!active()) return; // it looks for its panel when it is enabled
    // Both panels must hear of it: the old one loses the widget, the new one gains it.
    if (_panel) _panel->structureChanged();
    _panel = object().componentAbove<Panel>();
    if (_panel) _panel->structureChanged();
}

void Widget::setAnchors(Anchors anchors) {
    _anchors = std::move(anchors);
    callAfterEachFrame(_anchors.any());
    if (_anchors.any()) followAnchors();
}

void Widget::onAfterFrame() {
    followAnchors();
}

namespace {
// The area that an anchor measures by: a widget's, a panel's, or the whole visible canvas.
Rect anchorArea(const Object& target) {
    if (auto* widget = target.component<Widget>()) return widget->area();
    if (auto* panel = target.component<Panel>()) return panel->clipArea();
    return visibleCanvas(target.world().service<Screen>());
}
} // namespace

void Widget::followAnchors() {
    // If A follows B and B follows A, the second call for A returns here instead of going round
    // forever. Bringing leaders up to date first lets a chain settle in one frame.
    if (std::exchange(_following, true)) return; // widgets that follow each other
    for (auto* anchor : {&_anchors.left, &_anchors.right, &_anchors.bottom, &_anchors.top})
        if (auto* leader = anchor->target ? anchor->target->component<Widget>() : nullptr;
            leader && leader->_anchors.any())
            leader->followAnchors(); // it may not have had its turn yet
    _following = false;

    Object* parent = object().parent();
    Rect now = area();
    glm::vec2 place(object().position());
    now = {now.min + place, now.max + place};
    auto follow = [&](const Anchor& anchor, int axis, float& edge) {
        if (!anchor.target) return;
        Rect other = anchorArea(*anchor.target);
        glm::vec3 point(0);
        point[axis] = other.min[axis] + other.size()[axis] * anchor.relative;
        // With equal spaces, a target from 0 to 200, relative 1 and absolute -10 give 190. The
        // absolute part is added after the conversion, so it counts in the parent's units.
        edge = parent->toLocal(anchor.target->toWorld(point))[axis] + anchor.absolute;
    };
    // An edge on its own moves the widget; two opposite ones stretch it.
    auto axis = [&](const Anchor& low, const Anchor& high, int axis) {
        // Taken before an edge moves. A widget 50 wide with only its left edge held at 20 reaches
        // to 70; with the right one held at 190 as well, it becomes 170 wide.
        float size = now.size()[axis];
        follow(low, axis, now.min[axis]);
        if (!high.target)
            now.max[axis] = now.min[axis] + size;
        else {
            follow(high, axis, now.max[axis]);
            if (!low.target) now.min[axis] = now.max[axis] - size;
        }
    };
    if (_anchors.left.target || _anchors.right.target) axis(_anchors.left, _anchors.right, 0);
    if (_anchors.bottom.target || _anchors.top.target) axis(_anchors.bottom, _anchors.top, 1);
    setSize(now.size());
    // The position is where the pivot lies: from 20 to 190 with a pivot of 0.5 it is 105.
    object().setPosition(glm::vec3(now.min + _pivot * now.size(), object().position().z));
}

std::optional<Rect> areaBelow(const Object& root, const Object& space, bool inactiveToo) {
    std::optional<Rect> all;
    glm::mat4 toSpace = glm::inverse(space.worldMatrix());
    auto add = [&](const Object& object, const Rect& area) {
        // All four corners, since in a turned object any of them may reach out furthest.
        for (glm::vec2 corner : {area.min, area.max, {area.min.x, area.max.y}, {area.max.x, area.min.y}}) {
            glm::vec2 point(toSpace * glm::vec4(object.toWorld(glm::vec3(corner, 0)), 1));
            all = all ? all->united({point, point}) : Rect{point, point};
        }
    };
    auto visit = [&](auto& visit, const Object& object) -> void {
        // The root is exempt from both checks: it is measured even if inactive, and its own
        // clipping doesn't hide what lies below it.
        if (&object != &root) {
            if (!inactiveToo && !object.activeSelf()) return;
            if (auto* panel = object.component<Panel>(); panel && panel->clips()) return add(object, panel->clipArea());
        }
        if (auto* widget = object.component<Widget>()) add(object, widget->area());
        for (auto& child : object.children()) visit(visit, *child);
    };
    visit(visit, root);
    // Empty if no widget or clipping panel was found, which differs from an area of no size.
    return all;
}
