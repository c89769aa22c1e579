#pragma once
#include "game/model/IntVector2.h"

#include <array>

// The four ways in which a die rolls. Front is towards larger z, right towards larger x.
struct Direction {
    enum class Side { none, front, back, left, right };
    using enum Side;
    static constexpr std::array<Side, 4> sides{front, back, left, right};

    Side side = none;

    constexpr Direction() = default;
    constexpr Direction(Side side) : side(side) {}
    // The side on which a neighbouring cell lies; none for any other cell
    static constexpr Direction between(IntVector2 from, IntVector2 to) {
        for (Side side : sides)
            if (from + Direction(side).vector() == to) return side;
        return none;
    }

    constexpr IntVector2 vector() const {
        constexpr IntVector2 steps[]{{0, 0}, {0, 1}, {0, -1}, {-1, 0}, {1, 0}};
        return steps[static_cast<int>(side)];
    }
    constexpr Direction operator-() const {
        constexpr Side opposites[]{none, back, front, right, left};
        return opposites[static_cast<int>(side)];
    }
    constexpr bool operator==(const Direction&) const = default;
};
