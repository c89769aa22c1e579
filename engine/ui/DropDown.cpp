/*
 * Unfolds a list of rows, made anew from the items at each opening, and keeps the chosen index and
 * its label in step. While the list is open, onFrame() watches for touches elsewhere; close()
 * hides the list and ends that watch.
 */
#include "engine/ui/DropDown.h"

#include "engine/draw/Camera.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"

COMPONENT(DropDown)

void DropDown::choose(int index) {
    if (index < 0 || index >= static_cast<int>(_items.size())) return;
    label->setText(_items[static_cast<std::size_t>(index)].text);
    // Choosing the same item again sets the label but doesn't notify.
    if (std::exchange(_chosen, index) != index) changed();
}

void DropDown::open() {
    Object& ground = list->object();
    while (!ground.children().empty()) ground.child(0).destroy();
    constexpr float margin = 10; // above the first row and below the last
    float height = _rowHeight * static_cast<float>(_items.size()) + 2 * margin;
    list->setSize({list->size().x, height});
    // Below, unless that leaves the canvas.
    bool below = object().toWorld({0, box().min.y - height, 0}).y > -canvasSize.y / 2;
    float centre = below ? box().min.y - height / 2 : box().max.y + height / 2;
    ground.setPosition({ground.position().x, centre, 0});
    ground.setActive(true);
    for (int i = 0; i < static_cast<int>(_items.size()); ++i) {
        Object& row = world().service<Templates>().create(_row, ground);
        // Rows hang from the top edge: two of 80 make a height of 180 and sit at 40 and -40.
        row.setPosition({0, height / 2 - margin - _rowHeight * (static_cast<float>(i) + 0.5f), 0});
        row.componentBelow<Label>()->setText(_items[static_cast<std::size_t>(i)].text);
        row.componentBelow<TouchArea>()->clicks.add([this, i] {
            // Closes first, so listeners of `changed` find the list folded up.
            close();
            choose(i);
        });
    }
    callEachFrame();
}

void DropDown::close() {
    list->object().setActive(false);
    callEachFrame(false);
}

void DropDown::onFrame() { // open: looks for touches elsewhere
    for (auto& touch : world().service<Input>().touches())
        if (touch.phase == Touch::Phase::Began && !(touch.pressed && touch.pressed->object().isBelow(object())))
            return close();
}

void DropDown::onDespawned() {
    TouchArea::onDespawned();
    close();
    // Forgets the items and the choice without notifying.
    clear();
    changed.clear();
}
