#pragma once
#include "engine/data/Value.h"
#include "game/model/Element.h"

// The faces are fixed to the die's body: Front on its +z side, Right on its +x side, Up on its +y side.
enum class FaceName { Front, Back, Up, Down, Left, Right };
ENUMERATORS(FaceName, Front, Back, Up, Down, Left, Right)

// The elements of a die. Opposite faces always carry the same one, so three tell all; snapshots name all six.
struct DiceFaces {
    Element up, front, right;

    constexpr DiceFaces() = default;
    constexpr explicit DiceFaces(Element all) : up(all), front(all), right(all) {}
    constexpr DiceFaces(Element up, Element front, Element right) : up(up), front(front), right(right) {}

    constexpr Element operator[](FaceName face) const {
        if (face == FaceName::Up || face == FaceName::Down) return up;
        return face == FaceName::Front || face == FaceName::Back ? front : right;
    }
    constexpr int getNumOfElementOfDice() const { // how many different ones: 1, 2 or 3; 0 for what is no element
        if (up == Element::Chest || up == Element::Ice || up == Element::BlackBlock) return 0;
        if (up == front && up == right) return 1;
        return up == front || up == right || front == right ? 2 : 3;
    }
    constexpr bool operator==(const DiceFaces&) const = default;
    Value toValue() const;
    void fromValue(const Value& saved);
};
