/*
 * Decides which cell a scroll view comes to rest on and moves the view there. While enabled it
 * hands the view a centring callback, which leads to Recenter; that picks the nearest cell, or its
 * neighbour after a long enough drag, and passes it to CenterOn. CenterOn remembers the choice,
 * and the next Recenter compares with it.
 */
#include "game/ui/widgets/UIBetterCenterOnChild.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/EndlessWrap.h"

#include <glm/geometric.hpp>

COMPONENT(UIBetterCenterOnChild)

void UIBetterCenterOnChild::onEnabled() {
    _view = object().componentAbove<ScrollView>();
    if (!_view) return;
    _view->centring = [this] { Recenter(); };
    // Until a first Recenter has found a cell this is left to onStart; later enablings centre
    // again here.
    if (!_first) Recenter();
}
void UIBetterCenterOnChild::onDisabled() {
    if (_view) _view->centring = nullptr;
}
void UIBetterCenterOnChild::onStart() {
    Recenter();
}
glm::vec2 UIBetterCenterOnChild::fromCentre(const Object& cell) const {
    auto& panel = _view->panel();
    return glm::vec2(panel.object().toLocal(cell.worldPosition())) - panel.clipArea().centre();
}

Object* UIBetterCenterOnChild::nearest(float ahead) const {
    Object* best = nullptr;
    float least = 0;
    for (auto& cell : object().children()) {
        // A cell's offset plus the way the view still glides in that time: at a momentum of -500 a
        // cell 60 to the right counts as 0 away.
        float distance = glm::length(fromCentre(*cell) + _view->momentum() * ahead);
        if (!best || distance < least) best = cell.get(), least = distance;
    }
    return best;
}

Object* UIBetterCenterOnChild::neighbour(Object& cell) const {
    glm::vec2 drag(0);
    for (auto& touch : world().service<Input>().touches())
        if (touch.pressed == _view.get()) drag = touch.total * unitsPerPixel(world().service<Screen>());
    int axis = _view->canMoveHorizontally() ? 0 : 1;
    // Only a drag beyond the threshold turns the page: with 40, a drag of -60 does and one of -40
    // doesn't.
    if (nextPageThreshold <= 0 || std::abs(drag[axis]) <= nextPageThreshold) return &cell;

    // A drag to the left asks for the cell on the right. At the end of a ring that is the one at its other end.
    float way = drag[axis] < 0 ? 1 : -1, from = fromCentre(cell)[axis];
    // `next` becomes the closest cell in the asked direction, `other` the furthest one the
    // opposite way. With cells at 0, 200 and 400 and the last one centred, a drag to the left
    // finds no next, and the cell at 0 as other.
    Object *next = nullptr, *other = &cell;
    auto distance = [&](Object* to) { return (fromCentre(*to)[axis] - from) * way; };
    for (auto& to : object().children()) {
        if (distance(to.get()) > 0 && (!next || distance(to.get()) < distance(next))) next = to.get();
        if (distance(to.get()) < distance(other)) other = to.get();
    }
    return next ? next : object().component<EndlessWrap>() ? other : &cell;
}

void UIBetterCenterOnChild::Recenter() {
    if (!_view || object().children().empty()) return;
    constexpr float ahead = 0.12f; // seconds that a flick still counts
    Object* target = nearest(ahead);
    // The drag didn't bring another cell nearer than the one already centred, so its length
    // decides.
    if (target == _centered.get()) target = neighbour(*target);
    CenterOn(target, startAnimated || !_first);
    _first = false;
}

void UIBetterCenterOnChild::CenterOn(Object* target, bool animated) {
    if (!_view) _view = object().componentAbove<ScrollView>(); // the screen doesn't show yet
    if (!_view) return;
    _centered = target;
    if (target) {
        // The view moves against the cell's offset: a cell 150 to the right of the centre needs
        // -150. An axis that the view can't scroll stays as it is.
        glm::vec2 way = -fromCentre(*target);
        if (!_view->canMoveHorizontally()) way.x = 0;
        if (!_view->canMoveVertically()) way.y = 0;
        _view->stopMoving();
        if (animated)
            _view->springTo(_view->object().position() + glm::vec3(way, 0), springStrength, [this] { onFinished(); });
        else
            _view->moveBy(way);
    }
    onCenter(target);
}
