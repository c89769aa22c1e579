#pragma once
#include "engine/anim/Tween.h"
#include "game/ui/widgets/UIBetterGrid.h"

// The rows that the window shows slide in from the right, one after the other. Each has a `body` that moves.
template <class Row> void slideRowsIn(const UIBetterGrid& grid, float interval, float duration) {
    float delay = 0.1f;
    for (auto* cell : grid.GetChildList()) {
        auto* row = cell->component<Row>();
        if (!row || !grid.isCellVisible(*cell)) continue;
        row->body->setPosition({grid.cellWidth + 100, 0, 0});
        moveTo(*row->body, {0, 0, 0}, duration).ease(Ease::OutCubic).delay(delay);
        delay += interval;
    }
}
