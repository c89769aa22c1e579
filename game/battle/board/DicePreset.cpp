#include "game/battle/board/DicePreset.h"

std::optional<DiceFaces> presetFaces(DicePreset preset) {
    using enum Element::Type;
    constexpr Element::Type single[]{Fire, Water, Wood, Thunder, Heart, Chest};
    constexpr Element::Type pairs[][2]{{Fire, Water},   {Fire, Wood},     {Fire, Thunder},  {Water, Fire},
                                       {Water, Wood},   {Water, Thunder}, {Wood, Fire},     {Wood, Water},
                                       {Wood, Thunder}, {Thunder, Fire},  {Thunder, Water}, {Thunder, Wood}};
    int code = static_cast<int>(preset);
    if (code >= 1 && code <= 6) return DiceFaces(single[code - 1]);
    if (code < 8 || code > 19) return {};
    auto [top, side] = pairs[code - 8];
    return DiceFaces(top, side, side);
}
