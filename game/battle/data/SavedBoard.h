#pragma once
#include "engine/data/OrderedMap.h"
#include "game/battle/data/DiceFaces.h"
#include "game/model/IntVector2.h"

#include <optional>

enum class Grid_State {
    Ready,   // a die is planned for the cell
    Falling, // it is on its way down
    Free,
    Taken // a die stands in the cell or rolls into it
};
ENUMERATORS(Grid_State, Ready, Falling, Free, Taken)

// A cell of the board as the mission snapshot keeps it.
struct GridInfoForSerialization {
    struct SerializableV3 { // degrees, each in [0, 360)
        float eulerX = 0, eulerY = 0, eulerZ = 0;
        FIELDS(SerializableV3, NoFields, eulerX, eulerY, eulerZ)
    };
    std::optional<SerializableV3> sv3;
    std::optional<DiceFaces> faceElementDict; // none for a cell without a die
    Grid_State state = Grid_State::Free;
    int elementCount = 0; // of the die, which its faces don't tell while it is frozen or black
    FIELDS(GridInfoForSerialization, NoFields, sv3, faceElementDict, state, elementCount)
};

// The dice in the order in which they came, which decides how blocks are numbered; then the free cells
using SavedBoard = OrderedMap<IntVector2, GridInfoForSerialization>;
