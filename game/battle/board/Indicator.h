#pragma once
#include "game/battle/board/Direction.h"

#include <glm/vec2.hpp>

#include <span>

// The mark that follows the finger over the board, cell by cell, and holds the die that the player drags. The finger
// may leave its cell a little before it steps, and after a turn of the drag a little more towards where it came from,
// so that a die never trembles between two cells.
struct Indicator {
    IntVector2 coordinate;
    int catchingDice = 0; // the id of the held die, 0 for none

    // The next step towards the finger, a point of the board plane in cells; none while it is still near enough or all
    // ways towards it are closed.
    Direction nextStep(glm::vec2 finger, std::span<const Direction::Side> closed) const;
    void move(Direction direction);

private:
    Direction _lastDir, _wideSide;
};
