#pragma once
#include "game/battle/board/DiceOrientation.h"

// A die on the board.
struct Dice {
    int id = 0; // its number in the order of spawning
    IntVector2 coordinate;
    DiceFaces facesElement;
    DiceOrientation orientation;
    int elementCount = 0; // ice and black blocks keep that of the die below, a chest has none
    int blockId = 0;      // the marked block it belongs to; 0 for none

    Element::Type diceTopFaceElementType() const { return facesElement[orientation.up].type; }
    bool isInSeal() const { return diceTopFaceElementType() == Element::Ice; } // can't be rolled and joins no block
    int getNumOfElementOfDice() const { return elementCount; }
    void setFaces(const DiceFaces& faces) {
        facesElement = faces;
        int count = faces.getNumOfElementOfDice();
        if (count > 0 || faces.up == Element::Chest) elementCount = count;
    }
};
