/*
 * Mirrors a scroll view in the thumb's size and place, refreshed when the clip moves or the
 * content is measured. Drags go the other way: they set the view's progress, and the thumb follows
 * from its signals.
 */
#include "engine/ui/ScrollBar.h"

COMPONENT(ScrollBar)

void ScrollBar::onEnabled() {
    TouchArea::onEnabled();
    if (!view) view = object().parent()->componentBelow<ScrollView>();
    if (!view) return; // it rests in a pool
    // Removed first, so that enabling again doesn't add a second listener.
    view->panel().clipMoved.remove(this);
    view->panel().clipMoved.add(this, [this](Panel&) { refresh(); });
    view->measured.remove(this);
    view->measured.add(this, [this] { refresh(); });
    refresh();
}

void ScrollBar::refresh() {
    int axis = _vertical ? 1 : 0;
    float share = view->shownShare()[axis], at = view->progress()[axis];
    thumb->setTint({1, 1, 1, share < 1 ? 1.f : 0.f});
    glm::vec2 size = thumb->size();
    // At least a tenth of the bar, so the thumb of a very long list can still be seen and grasped.
    size[axis] = box().size()[axis] * std::max(share, 0.1f);
    thumb->setSize(size);
    glm::vec3 place = thumb->object().position();
    float room = box().size()[axis] - size[axis];
    place[axis] = _vertical ? box().max.y - size.y / 2 - room * at : box().min.x + size.x / 2 + room * at;
    thumb->object().setPosition(place);
}

void ScrollBar::onPress(bool pressed) {
    if (pressed) view->stopMoving(), view->measure();
}

void ScrollBar::onDrag(glm::vec2 way) {
    int axis = _vertical ? 1 : 0;
    float room = std::max(box().size()[axis] - thumb->size()[axis], 1.f);
    glm::vec2 at = view->progress();
    // With 300 units of room, 30 downwards add 0.1.
    at[axis] += (_vertical ? -way.y : way.x) / room;
    view->setProgress(glm::clamp(at, glm::vec2(0), glm::vec2(1)));
}
