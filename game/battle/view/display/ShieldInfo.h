#pragma once
#include "game/battle/data/InGame_Character.h"

// A shield as it is shown: one for each kind that a character has.
struct ShieldInfo {
    Shield::ShieldType type;
    std::string_view sprite;
    int turns; // the longest of its kind
    bool isInfinity;
    std::string text; // what it takes to get through
};
std::vector<ShieldInfo> shieldInfos(const InGame_Character& character);
