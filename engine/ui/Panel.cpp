/*
 * Gathers the widgets below it, sorts them by depth and keeps the geometry they draw. A stale
 * structure means gathering anew, which also makes the picture stale; a stale picture means only
 * sorting and drawing again. Alpha and clip of outer panels are worked out on request and aren't
 * part of the kept geometry.
 */
#include "engine/ui/Panel.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"

#include <algorithm>

COMPONENT(Panel)

void Panel::onEnabled() {
    findOuter();
    world().service<Drawables>().add(this);
    structureChanged();
    if (_outer) _outer->structureChanged(); // which drew what lies here until now
}
void Panel::onDisabled() {
    world().service<Drawables>().remove(this);
}
void Panel::onDespawned() {
    clipMoved.clear();
}
void Panel::onMovedInTree() {
    findOuter();
    structureChanged();
}
void Panel::findOuter() {
    auto* parent = object().parent();
    _outer = parent ? parent->componentAbove<Panel>() : nullptr;
    _outerWidget = parent ? parent->componentAbove<Widget>() : nullptr;
    // A widget beyond the outer panel already counts in the alpha further out; here it would be
    // multiplied in twice.
    if (_outer && _outerWidget && !_outerWidget->object().isBelow(_outer->object())) _outerWidget = nullptr;
}

glm::vec2 Panel::size() const {
    return _size == glm::vec2(0) ? visibleCanvas(world().service<Screen>()).size() : _size;
}

void Panel::setClipOffset(glm::vec2 offset) {
    if (offset == _clipOffset) return;
    _clipOffset = offset;
    clipMoved(*this);
}
void Panel::setClipArea(glm::vec2 centre, glm::vec2 size) {
    _clipCentre = centre;
    _size = size;
}

std::array<glm::vec3, 4> Panel::worldCorners() const {
    Rect area = clipArea();
    return {object().toWorld({area.min, 0}), object().toWorld({area.min.x, area.max.y, 0}),
            object().toWorld({area.max, 0}), object().toWorld({area.max.x, area.min.y, 0})};
}

// Content larger than the area moves only when a gap shows at one end. In an area from 0 to 100,
// content from 20 to 180 gives -20, from -100 to 60 gives 40, and from -30 to 130 gives 0.
glm::vec2 Panel::overhang(const Rect& content) const {
    Rect area = clipArea();
    glm::vec2 move(0);
    for (int axis = 0; axis < 2; ++axis) {
        if (content.size()[axis] <= area.size()[axis]) { // what fits is aligned to the start: left, and top
            move[axis] = axis == 0 ? area.min.x - content.min.x : area.max.y - content.max.y;
        } else if (content.min[axis] > area.min[axis]) {
            move[axis] = area.min[axis] - content.min[axis];
        } else if (content.max[axis] < area.max[axis]) {
            move[axis] = area.max[axis] - content.max[axis];
        }
    }
    return move;
}

bool Panel::keepInside(Object& content) {
    auto area = areaBelow(content, object(), false);
    glm::vec2 move = area ? overhang(*area) : glm::vec2(0);
    if (move == glm::vec2(0)) return false;
    content.setPosition(content.position() + glm::vec3(move, 0));
    return true;
}

// Alphas multiply through the nesting: 0.5 inside an outer panel of 0.5 gives 0.25.
float Panel::drawAlpha() const {
    float alpha = _alpha;
    if (_outerWidget) alpha *= _outerWidget->shownAlpha();
    return _outer ? alpha * _outer->drawAlpha() : alpha;
}

// The result points into this panel, or an outer one, and the next call overwrites it. A panel
// that doesn't clip passes on the outer clip; one that does shares the outer area but keeps its
// own softness.
const Clip* Panel::drawClip() const {
    const Clip* outer = _outer ? _outer->drawClip() : nullptr;
    if (!_clips) return outer;
    auto corners = worldCorners();
    _worldClip.area =
        Rect{glm::vec2(corners[0]), glm::vec2(corners[0])}.united({glm::vec2(corners[2]), glm::vec2(corners[2])});
    _worldClip.softness = _clipSoftness;
    if (outer) _worldClip.area = _worldClip.area.shared(outer->area);
    return &_worldClip;
}

// The panel's own object skips the check, since it would stop at itself. A widget that is switched
// off is left out, but the children of its object still join, under the next widget above.
void Panel::collect(Object& object, Widget* above) {
    if (&object != &this->object()) {
        if (!object.active() || object.component<Panel>()) return;
    }
    for (auto& component : object.components()) {
        auto* widget = dynamic_cast<Widget*>(component.get());
        if (!widget || !widget->active()) continue;
        widget->_above = above;
        widget->_panel = this;
        _widgets.push_back(widget);
        above = widget;
    }
    for (auto& child : object.children()) collect(*child, above);
}

const std::vector<Widget*>& Panel::widgets() {
    if (_structureStale) {
        _structureStale = false;
        _widgets.clear();
        collect(object(), nullptr);
        _poses.assign(_widgets.size(), 0);
        _stale = true;
    }
    // Depths may have changed without the structure. A stable sort keeps equal depths in tree
    // order, parents before children. The flag stays set for geometry().
    if (_stale) std::ranges::stable_sort(_widgets, {}, &Widget::depth);
    return _widgets;
}

const Geometry& Panel::geometry() {
    widgets();
    for (std::size_t i = 0; i < _widgets.size(); ++i) {
        // Comparing versions finds widgets that moved without a call to pictureChanged().
        unsigned pose = _widgets[i]->object().poseVersion();
        if (pose != _poses[i]) _poses[i] = pose, _stale = true;
    }
    if (_stale) {
        // Cleared before drawing, so that a change reported meanwhile leads to another build next
        // time.
        _stale = false;
        geometryChanged();
        _geometry.clear();
        for (auto* widget : _widgets)
            if (widget->shownAlpha() > 0) widget->draw(_geometry);
        for (std::size_t i = 0; i < _widgets.size(); ++i) _poses[i] = _widgets[i]->object().poseVersion();
    }
    return _geometry;
}
