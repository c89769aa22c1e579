/*
 * Holds a colour as four float parts, opaque white by default, and multiplies, fades and mixes it.
 * Nothing here clamps the parts; that happens when they become bytes.
 */
#pragma once
#include "engine/data/Value.h"

#include <cstdint>
#include <optional>
#include <string_view>

struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    static std::optional<Colour> fromText(std::string_view text); // "#RRGGBB", "#RRGGBBAA", or a common colour's name
    std::uint32_t packed() const;                                 // bytes r, g, b, a in memory
    Colour faded(float alpha) const { return {r, g, b, a * alpha}; }
    friend Colour operator*(const Colour& x, const Colour& y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
    // Linear in each part: 0 gives x, 1 gives y, and values outside go beyond them.
    friend Colour mix(const Colour& x, const Colour& y, float at) {
        return {x.r + (y.r - x.r) * at, x.g + (y.g - x.g) * at, x.b + (y.b - x.b) * at, x.a + (y.a - x.a) * at};
    }
    bool operator==(const Colour&) const = default;

    Value toValue() const;
    void fromValue(const Value& text);
};
