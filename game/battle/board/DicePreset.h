#pragma once
#include "game/battle/data/DiceFaces.h"
#include "game/model/IntVector2.h"

#include <map>
#include <optional>

// A die that a zone's layout puts on a cell of the first board, by its code in the layout. X_Y has X on top and bottom
// and Y on the four sides.
enum class DicePreset {
    None,
    Fire,
    Water,
    Wind,  // the Wood element
    Earth, // the Thunder element
    Heart,
    Chest,
    Fire_Water = 8,
    Fire_Wind,
    Fire_Earth,
    Water_Fire,
    Water_Wind,
    Water_Earth,
    Wind_Fire,
    Wind_Water,
    Wind_Earth,
    Earth_Fire,
    Earth_Water,
    Earth_Wind
};

// None for a code that plans nothing
std::optional<DiceFaces> presetFaces(DicePreset preset);

// The fixed first board of a battle in a stage about traps; empty for all others.
std::map<IntVector2, DicePreset> trapStageDices(int map_id, int currentBattle);
