#pragma once
#include "game/model/IntVector2.h"

#include <algorithm>
#include <vector>

// The active area of a board: a rectangle without its disabled cells.
struct IntRect {
    int xMin = 0, zMin = 0, width = 0, height = 0;
    std::vector<IntVector2> disabledArea;

    int xMax() const { return xMin + width; } // exclusive, like zMax
    int zMax() const { return zMin + height; }
    bool Contains(IntVector2 cell) const {
        return cell.x >= xMin && cell.x < xMax() && cell.z >= zMin && cell.z < zMax() &&
               std::ranges::find(disabledArea, cell) == disabledArea.end();
    }
};
