/*
 * Gives each child a cell position and, inside a scroll view, switches off the cells far from the
 * window. Every layout goes through layOut, which takes the sorted cells, places them, and then
 * watches the panel, culls and has the view measured. Between layouts the panel's clipMoved signal
 * alone leads to culling. Culling changes only whether a cell is active, so GetChildList and the
 * indices count switched-off cells too.
 */
#include "game/ui/widgets/UIBetterGrid.h"

#include "engine/base/Log.h"
#include "engine/ui/EndlessWrap.h"
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Spring.h"
#include "game/ui/WidgetHelper.h"

#include <algorithm>
#include <cmath>

COMPONENT(UIBetterGrid)

void UIBetterGrid::Reposition() {
    // Ends the calls that RepositionNextFrame asked for, so a layout done now isn't repeated in
    // the next frame, and onFrame runs just once per request.
    callEachFrame(false);
    layOut(GetChildList());
    auto* panel = keepWithinPanel ? object().componentAbove<Panel>() : nullptr;
    if (panel) panel->keepInside(object());
    onReposition();
}

void UIBetterGrid::RepositionNextFrame() {
    callEachFrame();
}
void UIBetterGrid::onFrame() {
    Reposition();
}

void UIBetterGrid::onStart() {
    // The first layout puts the cells straight into place; otherwise they would glide there from
    // wherever they were created. The setting is put back for later layouts.
    bool smoothly = std::exchange(animateSmoothly, false);
    Reposition();
    animateSmoothly = smoothly;
}

std::vector<Object*> UIBetterGrid::GetChildList() const {
    std::vector<Object*> cells;
    for (auto& child : object().children()) cells.push_back(child.get());
    // Snapped cells get their places from where they are, not from their order, so sorting is
    // skipped.
    if (arrangement == Arrangement::CellSnap) return cells;
    // Stable, so cells that compare equal keep the order of the children.
    auto sort = [&](auto before) { std::ranges::stable_sort(cells, before); };
    switch (sorting) {
    case Sorting::Alphabetic: sort([](Object* a, Object* b) { return a->name < b->name; }); break;
    case Sorting::Horizontal: sort([](Object* a, Object* b) { return a->position().x < b->position().x; }); break;
    case Sorting::Vertical: sort([](Object* a, Object* b) { return a->position().y > b->position().y; }); break;
    case Sorting::Custom:
        if (onCustomSort) sort([&](Object* a, Object* b) { return onCustomSort(*a, *b); });
        break;
    case Sorting::None: break;
    }
    return cells;
}

Object* UIBetterGrid::GetChild(int index) const {
    auto cells = GetChildList();
    return index >= 0 && index < static_cast<int>(cells.size()) ? cells[static_cast<std::size_t>(index)] : nullptr;
}

int UIBetterGrid::GetIndex(const Object* child) const {
    auto cells = GetChildList();
    auto found = std::ranges::find(cells, child);
    return found == cells.end() ? -1 : static_cast<int>(found - cells.begin());
}

void UIBetterGrid::AddChild(Object& cell) {
    WidgetHelper::AddChild(&object(), &cell);
    // Where the new cell lands depends on the sorting. Unlike Reposition, this neither keeps the
    // grid inside the panel nor raises onReposition.
    layOut(GetChildList());
}

bool UIBetterGrid::RemoveChild(Object& cell) {
    auto cells = GetChildList();
    if (std::erase(cells, &cell) == 0) return false;
    // The cell is missing only from this layout. While it remains a child, the next Reposition
    // gives it a place again.
    layOut(cells);
    return true;
}

void UIBetterGrid::layOut(const std::vector<Object*>& cells) {
    _first = cells.empty() ? nullptr : cells.front();
    _last = cells.empty() ? nullptr : cells.back();
    glm::vec2 size(cellWidth, cellHeight);
    auto places =
        cellPlaces(static_cast<int>(cells.size()), size, maxPerLine, arrangement == Arrangement::Vertical, pivot);
    for (std::size_t i = 0; i < cells.size(); ++i) {
        glm::vec3 at = cells[i]->position();
        // Only x and y change; z stays. When snapping with a width of 200, an x of 290 goes to 200
        // and one of 310 to 400; a size of 0 leaves that axis alone, which also avoids dividing by
        // it.
        for (int axis = 0; axis < 2; ++axis)
            if (arrangement != Arrangement::CellSnap)
                at[axis] = places[i][axis];
            else if (size[axis] > 0)
                at[axis] = std::nearbyint(at[axis] / size[axis]) * size[axis];
        place(*cells[i], at);
    }
    // The order matters: culling needs the watched panel and the new places, and measuring comes
    // after the cells were switched.
    watch();
    cull();
    if (auto* view = object().componentAbove<ScrollView>()) view->measure();
}

void UIBetterGrid::place(Object& cell, const glm::vec3& at) const {
    if (animateSmoothly && cell.active()) {
        Spring::to(cell, at, 15);
        return;
    }
    // A spring still under way would pull the cell on towards its former target.
    if (auto* spring = cell.component<Spring>()) spring->stop();
    cell.setPosition(at);
}

namespace {
glm::vec2 placeOf(const Object& cell) { // where it is or goes
    // Counting a gliding cell by its target keeps it on while it comes into the window from far
    // away.
    auto* spring = cell.component<Spring>();
    return glm::vec2(spring && spring->running() ? spring->target : cell.position());
}
} // namespace

Rect UIBetterGrid::windowWithMargin(const Panel& panel) const {
    // Two opposite corners, widened by one cell on each side: a window from 0 to 600 with cells
    // 200 wide takes in places from -200 to 800.
    auto corners = panel.worldCorners();
    glm::vec2 margin(cellWidth, cellHeight);
    return {glm::vec2(object().toLocal(corners[0])) - margin, glm::vec2(object().toLocal(corners[2])) + margin};
}

void UIBetterGrid::watch() {
    // This runs at each enabling and each layout, and the grid may hang below another view by
    // then. Removing first keeps the grid from listening twice.
    if (_watched) _watched->clipMoved.remove(this);
    auto* view = object().componentAbove<ScrollView>();
    _watched = view ? &view->panel() : nullptr;
    if (_watched) _watched->clipMoved.add(this, [this](Panel&) { cull(); });
}

void UIBetterGrid::cull() {
    bool ring = object().component<EndlessWrap>(); // its cells have no places of their own
    if (!_watched || !cullContent || ring) return;
    Rect window = windowWithMargin(*_watched);
    // The cell under a held widget is left alone, as switching it off would end the drag.
    auto* pressed = world().service<Input>().selected();
    for (auto& cell : object().children()) {
        if (pressed && pressed->isBelow(*cell)) continue;
        // The ends stay on, so that the list measures its whole length.
        bool end = cell.get() == _first || cell.get() == _last;
        cell->setActive(end || window.contains(placeOf(*cell)));
    }
}

bool UIBetterGrid::isCellVisible(const Object& cell) const {
    if (GetIndex(&cell) < 0) {
        logWarning("Input: {} is not child of grid. This function only for child of grid.", cell.name);
        return false;
    }
    auto* panel = object().componentAbove<Panel>();
    return !panel || windowWithMargin(*panel).contains(placeOf(cell));
}
