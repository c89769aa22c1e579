#pragma once
#include "engine/anim/Tween.h"
#include "game/ui/widgets/RecordList.h"

// The rows of a list that was just filled slide in from the right, one after the other. Each has a `body` that moves.
template <class Row> void slideRowsIn(const RecordList& list, float interval, float duration) {
    float delay = 0.1f;
    for (auto* row : list.rows->object().componentsBelow<Row>()) {
        row->body->setPosition({list.view->panel().size().x + 100, 0, 0});
        moveTo(*row->body, {0, 0, 0}, duration).ease(Ease::OutCubic).delay(delay);
        delay += interval;
    }
}
