#include "game/battle/board/DiceOrientation.h"

#include <array>
#include <cmath>

namespace {
// Positive turns: about x up goes to front, about y front to right, about z right to up.
constexpr DiceOrientation fromQuarters(int x, int y, int z) {
    DiceOrientation result;
    for (int i = 0; i < z; ++i) result = result.rolled(Direction::left);
    for (int i = 0; i < x; ++i) result = result.rolled(Direction::front);
    return result.turned(y);
}

constexpr std::size_t index(const DiceOrientation& orientation) {
    return static_cast<std::size_t>(orientation.up) * 6 + static_cast<std::size_t>(orientation.front);
}

// One triple of quarter turns for each orientation: an upright x suffices for most, and where the die is tipped by
// x, turns about y and z are the same.
constexpr auto quartersTable = [] {
    std::array<std::array<int, 3>, 36> table{};
    for (int y = 0; y < 4; ++y) {
        for (int z = 0; z < 4; ++z) table[index(fromQuarters(0, y, z))] = {0, y, z};
        for (int x : {1, 3}) table[index(fromQuarters(x, y, 0))] = {x, y, 0};
    }
    return table;
}();
} // namespace

GridInfoForSerialization::SerializableV3 DiceOrientation::toEuler() const {
    auto [x, y, z] = quartersTable[index(*this)];
    return {x * 90.0f, y * 90.0f, z * 90.0f};
}

DiceOrientation DiceOrientation::fromEuler(const GridInfoForSerialization::SerializableV3& angles) {
    auto quarters = [](float angle) { return static_cast<int>(std::lround(std::fmod(angle, 360) / 90)) & 3; };
    return fromQuarters(quarters(angles.eulerX), quarters(angles.eulerY), quarters(angles.eulerZ));
}
