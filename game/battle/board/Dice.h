#pragma once
#include "game/battle/board/DiceOrientation.h"

// A die on the board.
struct Dice {
    int id = 0; // its number in the order of spawning
    IntVector2 coordinate;
    DiceFaces facesElement;
    DiceOrientation orientation;
    int blockId = 0; // the marked block it belongs to; 0 for none

    Element::Type diceTopFaceElementType() const { return facesElement[orientation.up].type; }
    bool isInSeal() const { return diceTopFaceElementType() == Element::Ice; } // can't be rolled and joins no block
    int getNumOfElementOfDice() const { return facesElement.getNumOfElementOfDice(); }
};
