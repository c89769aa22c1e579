/*
 * Keeps a row or column of equal cells around the middle of the panel's visible area by shifting
 * cells by whole rings. resort() gives them even places and hooks into the scroll view; wrap()
 * then runs whenever the clip moves, and turnBack() when scrolling stops.
 */
#include "engine/ui/EndlessWrap.h"

#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

COMPONENT(EndlessWrap)

void EndlessWrap::resort() {
    int axis = _vertical ? 1 : 0;
    float way = _vertical ? -_cellSize : _cellSize; // columns run down
    std::vector<Object*> cells;
    for (auto& child : object().children()) cells.push_back(child.get());
    // Dividing by the signed step sorts columns from the top down.
    std::ranges::stable_sort(cells, {}, [&](Object* cell) { return cell->position()[axis] / way; });
    float first = cells.empty() ? 0 : cells.front()->position()[axis]; // what the view shows stays there
    for (std::size_t i = 0; i < cells.size(); ++i) {
        glm::vec3 place = cells[i]->position();
        place[axis] = first + static_cast<float>(i) * way;
        cells[i]->setPosition(place);
    }
    auto* view = object().componentAbove<ScrollView>();
    if (!view) return;
    view->restrictsToPanel = cells.size() < 2;
    // Removed before being added, so calling resort() again doesn't double the listeners.
    view->panel().clipMoved.remove(this);
    view->panel().clipMoved.add(this, [this](Panel& panel) { wrap(panel); });
    view->stoppedMoving.remove(this);
    view->stoppedMoving.add(this, [this, view] { turnBack(*view); });
    wrap(view->panel());
}

void EndlessWrap::wrap(Panel& panel) {
    int axis = _vertical ? 1 : 0;
    auto& cells = object().children();
    if (cells.size() < 2) return;
    float ring = _cellSize * static_cast<float>(cells.size());
    float centre = object().toLocal(panel.object().toWorld(glm::vec3(panel.clipArea().centre(), 0)))[axis];
    for (auto& cell : cells) {
        glm::vec3 place = cell->position();
        // Brings the cell within half a ring of the centre. With six cells of 100 and the centre
        // at 0, one at 350 goes to -250.
        place[axis] -= ring * std::round((place[axis] - centre) / ring);
        cell->setPosition(place);
    }
}

void EndlessWrap::turnBack(ScrollView& view) {
    int axis = _vertical ? 1 : 0;
    float ring = _cellSize * static_cast<float>(object().children().size());
    // Without cells, or with cells of no size, there is no ring to divide by.
    if (ring == 0) return;
    glm::vec2 way(0);
    // At 1300 with a ring of 600 this is -1200, two whole rounds.
    way[axis] = -ring * std::trunc(view.object().position()[axis] / ring);
    view.moveBy(way);
}
