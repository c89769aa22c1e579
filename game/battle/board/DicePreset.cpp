/*
 * Turns layout codes into die faces through two tables, whose order must follow the numbering of
 * DicePreset, and supplies one fixed layout by cell.
 */
#include "game/battle/board/DicePreset.h"

std::optional<DiceFaces> presetFaces(DicePreset preset) {
    using enum Element::Type;
    constexpr Element::Type single[]{Fire, Water, Wood, Thunder, Heart, Chest};
    constexpr Element::Type pairs[][2]{{Fire, Water},   {Fire, Wood},     {Fire, Thunder},  {Water, Fire},
                                       {Water, Wood},   {Water, Thunder}, {Wood, Fire},     {Wood, Water},
                                       {Wood, Thunder}, {Thunder, Fire},  {Thunder, Water}, {Thunder, Wood}};
    int code = static_cast<int>(preset);
    if (code >= 1 && code <= 6) return DiceFaces(single[code - 1]);
    // Codes 0 and 7 and those outside 1 to 19 give no faces, so the caller can skip the cell.
    if (code < 8 || code > 19) return {};
    // Wind_Fire has code 14 and so takes pairs[6]: Wood on top and bottom, Fire on the four sides.
    auto [top, side] = pairs[code - 8];
    return DiceFaces(top, side, side);
}

std::map<IntVector2, DicePreset> trapStageDices(int map_id, int currentBattle) {
    using enum DicePreset;
    if (map_id != 2 || currentBattle != 2) return {};
    return {{{0, 1}, Wind},  {{0, 4}, Wind},  {{0, 5}, Wind}, {{1, 0}, Heart}, {{1, 1}, Earth}, {{1, 6}, Wind},
            {{2, 0}, Earth}, {{2, 4}, Earth}, {{2, 6}, Wind}, {{3, 1}, Earth}, {{3, 2}, Earth}, {{3, 3}, Water},
            {{3, 4}, Water}, {{4, 0}, Fire},  {{4, 1}, Fire}, {{4, 5}, Water}, {{5, 2}, Fire},  {{5, 5}, Water},
            {{5, 6}, Wind},  {{6, 0}, Fire},  {{6, 1}, Fire}, {{6, 4}, Water}, {{6, 5}, Heart}};
}
