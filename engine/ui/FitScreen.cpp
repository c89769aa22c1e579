/*
 * Sorts the children into parts on the first enabling, then after each frame shifts them by the
 * change in spare height since the last one. Because differences are added to the present
 * positions, movement from elsewhere is kept, and a screen that gets lower takes the parts back.
 */
#include "engine/ui/FitScreen.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/ui/ScrollView.h"

COMPONENT(FitScreen)

namespace {
constexpr float nearTop = 560, nearBottom = -540, longList = 700; // canvas units
}

// Half of the extra height: 200 units more than the canvas give 100 at either end.
float FitScreen::spare(World& world) {
    return (visibleCanvas(world.service<Screen>()).size().y - canvasSize.y) / 2;
}

// Height adds up the offsets of the containers passed through. A child taken as a part isn't
// entered, so nothing below it moves twice.
void FitScreen::collect(Object& container, float height) {
    for (auto& child : container.children()) {
        auto* list = child->component<ScrollView>();
        float y = height + child->position().y;
        if (edge != Edge::Nearest)
            _parts.push_back({child.get(), edge == Edge::Top ? 1 : -1, false});
        else if (list && list->canMoveVertically() && list->panel().size().y > longList)
            _parts.push_back({child.get(), 0, true});
        else if (y >= nearTop || y <= nearBottom)
            _parts.push_back({child.get(), y > 0 ? 1 : -1, false});
        else if (!child->component<Widget>() && !child->component<FitScreen>() && !list &&
                 (child->position() == glm::vec3(0) || child->componentBelow<ScrollView>()))
            collect(*child, y); // it only holds others together
    }
}

void FitScreen::onEnabled() {
    if (!std::exchange(_collected, true)) collect(object(), 0);
    callAfterEachFrame();
    onAfterFrame();
}

void FitScreen::onAfterFrame() {
    float more = spare(world()) - _spare;
    if (more == 0) return;
    _spare += more;
    for (auto& [part, way, grows] : _parts) {
        if (!part) continue;
        part->setPosition(part->position() + glm::vec3(0, more * static_cast<float>(way), 0));
        if (!grows) continue;
        auto* list = part->component<ScrollView>();
        // With 100 more, a panel 800 high becomes 1000 around the same centre; its top rises by
        // 100, so the rows must rise as far.
        list->panel().setSize(list->panel().size() + glm::vec2(0, 2 * more));
        for (auto& row : part->children()) row->setPosition(row->position() + glm::vec3(0, more, 0));
        list->measure();
    }
}
