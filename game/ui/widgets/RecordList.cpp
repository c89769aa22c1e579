/*
 * Fills a scrolled list with rows only where its window has been. Arranging clears the old rows
 * and keeps one empty place per record; each move of the clip then makes the rows that come into
 * view and switches the others on or off.
 */
#include "game/ui/widgets/RecordList.h"

#include "engine/scene/World.h"

COMPONENT(RecordList)

void RecordList::onCreated() {
    view->object().component<Panel>()->clipMoved.add(this, [this](Panel&) { showWindow(); });
}

void RecordList::arrange(std::size_t count, Make make) {
    PoolHelper::DespawnChildren(PoolType::UI, rows->object());
    _make = std::move(make);
    _made.assign(count, nullptr);
    emptyLabel->object().setActive(count == 0);
    rows->setSize({rows->size().x, rowHeight * static_cast<float>(count)});
    view->measure();
    view->restrict(true); // stays where it was, as far as it still can
    showWindow();
}

void RecordList::showWindow() {
    auto corners = view->panel().worldCorners();
    float top = rows->object().toLocal(corners[1]).y, bottom = rows->object().toLocal(corners[0]).y;
    auto* pressed = world().service<Input>().selected(); // whose drag would end with it
    for (std::size_t place = 0; place < _made.size(); ++place) {
        float upperEdge = -rowHeight * static_cast<float>(place);
        // With rowHeight 200, place 2 reaches from -400 down to -600. A window from -100 to -500
        // shows it, since -400 > -500 and -600 < -100.
        bool seen = upperEdge > bottom && upperEdge - rowHeight < top;
        auto& row = _made[place];
        if (seen && !row) {
            row = _make(place);
            if (row) row->setPosition({0, upperEdge - rowHeight / 2, 0});
        } else if (row && !(pressed && pressed->isBelow(*row)))
            row->setActive(seen);
    }
}
