/*
 * Reads colours from text and writes them as text or packed bytes. Text becomes a number with red
 * in the top byte, which fromRgba() splits into parts from 0 to 1. packed() uses the opposite
 * order, with red in the lowest byte.
 */
#include "engine/draw/Colour.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

namespace {
constexpr std::pair<std::string_view, std::uint32_t> names[] = {
    {"white", 0xffffff}, {"black", 0x000000},  {"red", 0xff0000},    {"green", 0x008000},  {"lime", 0x00ff00},
    {"blue", 0x0000ff},  {"yellow", 0xffff00}, {"cyan", 0x00ffff},   {"aqua", 0x00ffff},   {"magenta", 0xff00ff},
    {"grey", 0x808080},  {"gray", 0x808080},   {"silver", 0xc0c0c0}, {"orange", 0xffa500}, {"purple", 0x800080},
    {"brown", 0xa52a2a}, {"navy", 0x000080},   {"teal", 0x008080},   {"olive", 0x808000},  {"maroon", 0x800000}};

Colour fromRgba(std::uint32_t rgba) {
    auto part = [rgba](int shift) { return static_cast<float>(rgba >> shift & 0xff) / 255; };
    return {part(24), part(16), part(8), part(0)};
}
std::uint32_t toByte(float part) {
    // Clamped first, as products and mixes may leave the range; then rounded, so 0.5 gives 128.
    return static_cast<std::uint32_t>(std::lround(std::clamp(part, 0.f, 1.f) * 255));
}
} // namespace

std::optional<Colour> Colour::fromText(std::string_view text) {
    for (auto& [name, rgb] : names)
        if (name == text) return fromRgba(rgb << 8 | 0xff);
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return {};
    std::uint32_t rgba = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), rgba, 16);
    // All digits must have been read: "#12x456" stops at the x and is refused.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    // Six digits get full alpha: ff8000 becomes ff8000ff.
    return fromRgba(text.size() == 7 ? rgba << 8 | 0xff : rgba);
}

std::uint32_t Colour::packed() const {
    // Red lies lowest, so it comes first in the memory of a little-endian machine.
    return toByte(r) | toByte(g) << 8 | toByte(b) << 16 | toByte(a) << 24;
}

Value Colour::toValue() const {
    return Value(fmt::format("#{:02x}{:02x}{:02x}{:02x}", toByte(r), toByte(g), toByte(b), toByte(a)));
}
void Colour::fromValue(const Value& text) {
    if (auto* name = text.if_string())
        if (auto colour = fromText(*name)) *this = *colour;
}
