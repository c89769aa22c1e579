#pragma once
#include "game/ui/PoolHelper.h"

// Fills a Grid or UIBetterGrid anew: a row for each record, and each in its place.
//
//     fillRows<UI_BossCell>(grid, "UI_BossCell", ids, [](auto& cell, int id) { cell.show(id); });
template <class Row, class AnyGrid, class Records, class Show>
void fillRows(AnyGrid& grid, std::string_view templateName, const Records& records, Show show) {
    PoolHelper::DespawnChildren(PoolType::UI, grid.object());
    for (auto& record : records) {
        auto& row = PoolHelper::Spawn<Row>(PoolType::UI, templateName, &grid.object());
        show(row, record);
    }
    if constexpr (requires { grid.Reposition(); })
        grid.Reposition();
    else
        grid.reposition();
}
