#include "game/battle/board/Indicator.h"

#include <algorithm>

namespace {
constexpr float reach = 0.57f, wideReach = 0.71f; // from the cell's centre
}

Direction Indicator::nextStep(glm::vec2 finger, std::span<const Direction::Side> closed) const {
    glm::vec2 offset = finger - glm::vec2(coordinate.x, coordinate.z);
    Direction best;
    float farthest = 0;
    for (Direction side : Direction::sides) {
        if (std::ranges::find(closed, side.side) != closed.end()) continue;
        auto [x, z] = side.vector();
        float beyond = offset.x * x + offset.y * z - (side == _wideSide ? wideReach : reach);
        if (beyond > farthest) farthest = beyond, best = side;
    }
    return best;
}

void Indicator::move(Direction direction) {
    coordinate = coordinate + direction.vector();
    bool turned = _lastDir != Direction() && direction != _lastDir && direction != -_lastDir;
    _wideSide = turned ? -_lastDir : Direction();
    _lastDir = direction;
}
