#pragma once
#include "engine/data/Fields.h"

#include <compare>
#include <functional>
#include <string>
#include <string_view>

// A cell of the board, which lies in the x–z plane. In texts and snapshots it is written as "x|z".
struct IntVector2 {
    int x = 0, z = 0;

    constexpr IntVector2() = default;
    constexpr IntVector2(int x, int z) : x(x), z(z) {}
    explicit IntVector2(std::string_view key); // throws std::invalid_argument if it is none
    std::string toKey() const;
    explicit operator std::string() const { return toKey(); }

    constexpr IntVector2 operator+(IntVector2 other) const { return {x + other.x, z + other.z}; }
    constexpr IntVector2 operator-(IntVector2 other) const { return {x - other.x, z - other.z}; }
    constexpr IntVector2 operator-() const { return {-x, -z}; }
    constexpr auto operator<=>(const IntVector2&) const = default;
    FIELDS(IntVector2, NoFields, x, z)
};

template <> struct std::hash<IntVector2> {
    std::size_t operator()(IntVector2 at) const { return static_cast<std::size_t>(at.x) * 17 + at.z; }
};
