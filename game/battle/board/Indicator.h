#pragma once
#include "game/battle/board/Direction.h"

#include <glm/vec2.hpp>

#include <algorithm>
#include <cmath>

// The mark that follows the finger over the board, cell by cell, and holds the die that the player drags. The finger
// may leave its cell a little before it steps, and after a turn of the drag a little more towards where it came from,
// so that a die never trembles between two cells.
struct Indicator {
    IntVector2 coordinate;
    int catchingDice = 0; // the id of the held die, 0 for none

    // The next step towards the finger, a point of the board plane in cells; none while it is still near enough or all
    // ways towards it are closed.
    template <class IsOpen> Direction nextStep(glm::vec2 finger, IsOpen&& isOpen) const {
        Direction best;
        if (std::max(std::abs(finger.x - coordinate.x), std::abs(finger.y - coordinate.z)) <= reach) return best;
        float farthest = 0;
        for (Direction side : Direction::sides)
            if (float beyond = distanceBeyond(side, finger); beyond > farthest && isOpen(coordinate + side.vector()))
                farthest = beyond, best = side;
        return best;
    }
    void move(Direction direction);

private:
    static constexpr float reach = 0.57f, wideReach = 0.71f;       // from a cell's centre
    float distanceBeyond(Direction side, glm::vec2 finger) const { // how far the finger has left the cell
        auto [x, z] = side.vector();
        float offset = (finger.x - coordinate.x) * x + (finger.y - coordinate.z) * z;
        return offset - (side == _wideSide ? wideReach : reach);
    }
    Direction _lastDir, _wideSide;
};
