/*
 * Places the active children, in equal cells or one after the other by their measured areas.
 * Changes of the content only ask for the callback after the frame, which lays out once and
 * switches itself off.
 */
#include "engine/ui/Grid.h"

#include "engine/ui/ScrollView.h"

COMPONENT(Grid)
COMPONENT(Table)

std::vector<glm::vec2> cellPlaces(int count, glm::vec2 cellSize, int perLine, bool vertical, glm::vec2 pivot) {
    std::vector<glm::vec2> places;
    if (count <= 0) return places;
    int line = perLine > 0 ? std::min(perLine, count) : count;
    auto index = [&](int line, int inLine) { return vertical ? glm::vec2(line, inLine) : glm::vec2(inLine, line); };
    glm::vec2 last = index((count - 1) / line, line - 1);
    for (int i = 0; i < count; ++i) {
        glm::vec2 cell = index(i / line, i % line);
        // Five cells, three in a line, pivot (0, 1): last is (2, 1), so the fifth, at (1, 1),
        // lands at (1, -1) times the cell size.
        places.push_back(glm::vec2(cell.x - last.x * pivot.x, last.y * (1 - pivot.y) - cell.y) * cellSize);
    }
    return places;
}

namespace {
// The scroll view keeps its content's bounds until it is told to measure.
void laidOut(const Component& list) {
    if (auto* view = list.object().componentAbove<ScrollView>()) view->measure();
}
} // namespace

void Grid::reposition() {
    callAfterEachFrame(false);
    std::vector<Object*> cells;
    for (auto& child : object().children())
        if (child->activeSelf()) cells.push_back(child.get());
    auto places = cellPlaces(static_cast<int>(cells.size()), cellSize, perLine, vertical, pivot);
    for (std::size_t i = 0; i < cells.size(); ++i) cells[i]->setPosition(glm::vec3(places[i], cells[i]->position().z));
    laidOut(*this);
}

void Table::reposition() {
    callAfterEachFrame(false);
    float at = 0;
    for (auto& child : object().children()) {
        if (!child->activeSelf()) continue;
        auto area = areaBelow(*child, *child, false);
        if (!area) continue;
        glm::vec3 place = child->position();
        glm::vec3 scale = child->scale();
        if (horizontal) {
            // The area is in the child's own space, hence the scale. One from -50 to 50 at scale 2
            // goes to 100 when at is 0, and the next begins at 200 plus padding.
            place.x = at - area->min.x * scale.x;
            at += area->size().x * scale.x + padding;
        } else {
            place.y = at - area->max.y * scale.y;
            at -= area->size().y * scale.y + padding;
        }
        child->setPosition(place);
    }
    laidOut(*this);
}
