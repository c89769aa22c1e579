#pragma once
#include "game/battle/board/DiceOrientation.h"

// A die on the board.
struct Dice {
    int id = 0; // its number in the order of spawning
    IntVector2 coordinate;
    DiceFaces facesElement;
    DiceOrientation orientation;
    int blockId = 0;       // the marked block it belongs to; 0 for none
    bool isInSeal = false; // can't be rolled and joins no block

    FaceName diceTopFace() const { return orientation.up; }
    Element::Type diceTopFaceElementType() const { return facesElement[orientation.up].type; }
    int getNumOfElementOfDice() const { return facesElement.getNumOfElementOfDice(); }
};
