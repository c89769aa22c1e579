#include "engine/ui/Grid.h"

COMPONENT(Grid)
COMPONENT(Table)

void Grid::reposition() {
    std::vector<Object*> cells;
    for (auto& child : object().children())
        if (child->activeSelf()) cells.push_back(child.get());
    int count = static_cast<int>(cells.size()), line = perLine > 0 ? std::min(perLine, count) : count;
    if (count == 0) return;
    int lines = (count + line - 1) / line;
    glm::vec2 block = glm::vec2(vertical ? lines - 1 : line - 1, vertical ? line - 1 : lines - 1) * cellSize;
    for (int i = 0; i < count; ++i) {
        glm::vec2 cell(vertical ? i / line : i % line, vertical ? i % line : i / line);
        glm::vec2 place(cell.x * cellSize.x - block.x * pivot.x, -cell.y * cellSize.y + block.y * (1 - pivot.y));
        cells[i]->setPosition(glm::vec3(place, cells[i]->position().z));
    }
}

void Table::reposition() {
    float at = 0;
    for (auto& child : object().children()) {
        if (!child->activeSelf()) continue;
        auto area = areaBelow(*child, *child, false);
        if (!area) continue;
        glm::vec3 place = child->position();
        glm::vec3 scale = child->scale();
        if (horizontal) {
            place.x = at - area->min.x * scale.x;
            at += area->size().x * scale.x + padding;
        } else {
            place.y = at - area->max.y * scale.y;
            at -= area->size().y * scale.y + padding;
        }
        child->setPosition(place);
    }
}
