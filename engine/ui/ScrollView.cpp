/*
 * Scrolls by moving its object and shifting the panel's clip offset the other way, so the content
 * passes behind a window that stays. Drags build up momentum; on release settle() springs back
 * from beyond the ends or lets onFrame() run the momentum out. A spring and momentum never work
 * together. The content's bounds are kept until measure().
 */
#include "engine/ui/ScrollView.h"

#include "engine/scene/World.h"

#include <cmath>

COMPONENT(ScrollView)
COMPONENT(DragRelay)

ScrollView* ScrollView::forDragOf(Object& object) {
    for (auto* at = &object; at; at = at->parent())
        if (auto* relay = at->component<DragRelay>()) {
            // A relay that is switched off ends the search without a view; one that names no view
            // lets it go on upwards.
            if (!relay->enabled()) return nullptr;
            if (relay->scrollView) return relay->scrollView;
        }
    auto* view = object.componentAbove<ScrollView>();
    return view && view->active() && view->touchable() ? view : nullptr;
}

void ScrollView::onCreated() {
    _panel = object().component<Panel>();
    if (!_panel) _panel = &object().add<Panel>();
}

Rect ScrollView::box() const {
    return _panel ? _panel->clipArea() : Rect();
}

void ScrollView::onDespawned() {
    TouchArea::onDespawned();
    stopMoving();
    dragFinished.clear();
    stoppedMoving.clear();
    measured.clear();
    centring = nullptr;
}

bool ScrollView::onCaught() {
    // Only momentum counts: a spring has set it to zero and isn't caught here. Slow movement is
    // stopped too, but answered with false.
    float speed = _dragged ? 0 : glm::length(_momentum);
    if (speed == 0) return false;
    stopMoving();
    stoppedMoving();
    return speed > 300;
}

glm::vec2 ScrollView::onDragStart(glm::vec2 slipped) {
    onDrag(slipped);
    // Drops the momentum that the slipped distance, made up in one step, has just produced.
    stopMoving();
    return {0, 0};
}

void ScrollView::setTouchable(bool touchable) {
    TouchArea::setTouchable(touchable);
    if (!touchable) stopMoving();
}

void ScrollView::measure() {
    _content.reset();
    measured();
}

// In the object's own space, so scrolling leaves it valid; changed rows need measure().
const Rect& ScrollView::content() {
    if (!_content) _content = areaBelow(object(), object(), false).value_or(Rect());
    return *_content;
}

glm::vec2 ScrollView::allowed(glm::vec2 way) const {
    return {canMoveHorizontally() ? way.x : 0, canMoveVertically() ? way.y : 0};
}

void ScrollView::moveBy(glm::vec2 way) {
    object().setPosition(object().position() + glm::vec3(way, 0));
    _panel->setClipOffset(_panel->clipOffset() - way);
}

void ScrollView::onDrag(glm::vec2 way) {
    way = allowed(way);
    if (restrictsToPanel) { // beyond its ends the content follows at half the speed
        glm::vec2 over = allowed(_panel->overhang(content()));
        // The overhang points back inside, so opposite signs mean a drag further out.
        for (int axis = 0; axis < 2; ++axis)
            if (over[axis] * way[axis] < 0) way[axis] *= 0.5f;
    }
    moveBy(way);
    double frame = std::max(world().clock.unscaledFrameTime(), 1e-3);
    // Smooths uneven frames: 10 units in 0.02 seconds are 500 a second, which gives 300 after the
    // first frame and 420 after the second.
    _momentum = _momentum * 0.4f + way / static_cast<float>(frame) * 0.6f;
}

void ScrollView::onDragEnd(bool rested) {
    if (rested) stopMoving();
    settle();
}

// Measures first, because the limits depend on the content. Centring, if set, takes over. After a
// rested drag the momentum is zero, so unless a spring starts, the next frame stops and reports
// it.
void ScrollView::settle() {
    measure();
    dragFinished();
    if (centring) return centring();
    if (!restrict(false)) callEachFrame();
}

void ScrollView::stopMoving() {
    _momentum = {0, 0};
    _spring.reset();
    callEachFrame(false);
}

void ScrollView::toStart() {
    stopMoving();
    measure();
    // Without content there is nothing to align, so the offset goes back to zero.
    if (content().size() == glm::vec2(0))
        return moveBy(allowed(_panel->clipOffset())); // rows will come to their places
    Rect area = _panel->clipArea();
    moveBy(allowed({area.min.x - content().min.x, area.max.y - content().max.y}));
}

// From 0 at left and top to 1. Content 1000 high in an area of 400 hides 600; with 150 gone above
// the top, that is 0.25. The small minimum avoids dividing by zero.
glm::vec2 ScrollView::progress() {
    Rect area = _panel->clipArea();
    glm::vec2 hidden = glm::max(content().size() - area.size(), glm::vec2(1e-3f));
    glm::vec2 gone(area.min.x - content().min.x, content().max.y - area.max.y);
    return glm::clamp(gone / hidden, glm::vec2(0), glm::vec2(1));
}
glm::vec2 ScrollView::shownShare() {
    return glm::min(_panel->clipArea().size() / glm::max(content().size(), glm::vec2(1)), glm::vec2(1));
}
void ScrollView::setProgress(glm::vec2 wanted) {
    stopMoving();
    glm::vec2 hidden = glm::max(content().size() - _panel->clipArea().size(), glm::vec2(0));
    // Progress grows downwards while y grows upwards, hence the -1: from 0.25 to 0.5 with 600
    // hidden moves the content up by 150.
    moveBy(allowed((progress() - wanted) * hidden * glm::vec2(1, -1)));
}

void ScrollView::reveal(const Object& part, glm::vec2 size, bool atOnce) {
    Rect area = _panel->clipArea();
    glm::vec2 middle(object().toLocal(part.worldPosition()));
    // Each term counts only what sticks out on its side. A part reaching 60 below the area gives
    // 60 upwards; one wholly inside gives zero and leaves any movement running.
    glm::vec2 way = allowed(glm::max(area.min - (middle - size * 0.5f), glm::vec2(0)) +
                            glm::min(area.max - (middle + size * 0.5f), glm::vec2(0)));
    if (way == glm::vec2(0)) return;
    stopMoving();
    if (atOnce)
        moveBy(way);
    else
        springTo(object().position() + glm::vec3(way, 0), 8);
}

bool ScrollView::restrict(bool at_once) {
    if (!restrictsToPanel) return false;
    bool empty = content() == Rect(); // then it goes back to where it began
    glm::vec2 over = allowed(empty ? _panel->clipOffset() : _panel->overhang(content()));
    if (glm::length(over) < 0.1f) return false;
    if (at_once)
        moveBy(over);
    else
        springTo(object().position() + glm::vec3(over, 0), 13);
    return true;
}

void ScrollView::springTo(glm::vec3 place, float strength, std::function<void()> finished) {
    _momentum = {0, 0};
    _spring = {place, strength, std::move(finished)};
    callEachFrame();
}

void ScrollView::onFrame() {
    auto frame = static_cast<float>(world().clock.unscaledFrameTime());
    if (_spring) {
        glm::vec2 left(_spring->target - object().position());
        bool arrived = glm::length(left) < 0.5f;
        // The exponential makes the pace independent of the frame rate: strength 13 over 0.02
        // seconds covers about 23% of the way left.
        moveBy(arrived ? left : left * (1 - std::exp(-_spring->strength * frame)));
        if (!arrived) return;
        // Taken out first, since stopMoving() destroys the spring. It runs last, so it can start a
        // new movement that nothing here then stops.
        auto finished = std::move(_spring->finished);
        stopMoving();
        stoppedMoving();
        if (finished) finished();
        return;
    }
    if (_dragged) return;
    moveBy(allowed(_momentum * frame));
    // About 5% is left after a second; 2000 falls below 20 in some 1.5 seconds.
    _momentum *= std::exp(-3 * frame);
    if (restrict(false)) return;
    if (glm::length(_momentum) < 20) {
        stopMoving();
        stoppedMoving();
    }
}
