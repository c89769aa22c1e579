#pragma once
#include "game/model/Element.h"

#include <vector>

// What skills do to the dice on the board, in the words of the skill data. A count of -1 means all dice that match.
struct DiceChange {
    int fromNumOfElementType = 0; // 1: dice showing one of the list; 0, -1: any; else dice with so many elements
    std::vector<Element::Type> fromElementList;
    bool fromTwoOfElementType = false, fromThreeOfElementType = false; // dice with so many elements may be chosen
    int fromCount = -1;
    int toNumOfElementType = 0; // 1: one of the list; 0, -1: a random element; else so many random elements
    std::vector<Element::Type> toElementList;
    bool toTwoOfElementType = false, toThreeOfElementType = false; // a changed die may get so many elements
};

struct DiceDestroy {
    bool elementOrNumOfElement = false; // chosen by element, else by the number of elements
    int numOfElementType = 0;
    Element::Type elementToDestroy{};
    int count = -1;
};
