#pragma once
#include "game/battle/board/Direction.h"
#include "game/battle/data/SavedBoard.h"

// How a die stands: which of its faces look up, to the front and to the right. There are 24 ways.
struct DiceOrientation {
    FaceName up = FaceName::Up, front = FaceName::Front, right = FaceName::Right;

    static constexpr FaceName opposite(FaceName face) { return static_cast<FaceName>(static_cast<int>(face) ^ 1); }

    // Tipped over its edge: the top turns towards the side to which it rolls, the trailing face comes up.
    constexpr DiceOrientation rolled(Direction direction) const {
        switch (direction.side) {
        case Direction::front: return {opposite(front), up, right};
        case Direction::back: return {front, opposite(up), right};
        case Direction::left: return {right, front, opposite(up)};
        case Direction::right: return {opposite(right), front, up};
        case Direction::none: break;
        }
        return *this;
    }
    // Turned about the vertical axis, front towards right
    constexpr DiceOrientation turned(int quarters = 1) const {
        DiceOrientation result = *this;
        for (quarters &= 3; quarters > 0; --quarters) result = {result.up, opposite(result.right), result.front};
        return result;
    }
    constexpr bool operator==(const DiceOrientation&) const = default;

    // Snapshots keep it as Euler angles: a turn about z, then x, then y.
    GridInfoForSerialization::SerializableV3 toEuler() const;
    static DiceOrientation fromEuler(const GridInfoForSerialization::SerializableV3& angles);
};
