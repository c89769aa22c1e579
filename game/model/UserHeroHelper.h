#pragma once
#include "game/model/HeroData.h"

// How a hero's attributes follow from its definition and level. An owned hero's real values come from the server.
namespace UserHeroHelper {
// On the curve between the values at level 1 and at the top, times a bonus. What can't be calculated is logged and 0.
int CalculateAttribute(int baseValue, int maxValue, int currentLevel, int maxLevel, float attribute_curve_value,
                       float bonus);

struct HeroLevelAttribute {
    int hp = 0, atk = 0;
};
HeroLevelAttribute CalculateAttribute(const HeroData& heroData, int currentLevel); // by the gains of each level

// The same for a hero of the player's own: the stars help those of his sign.
HeroLevelAttribute ownAttribute(const HeroData& heroData, int level);
HeroLevelAttribute gainOfLevel(const HeroData& heroData, int level); // what the next one adds to them

struct LevelPrice { // levels are bought in units
    int coin = 10, expPerCoin = 10;
    int exp() const { return coin * expPerCoin; }
};
LevelPrice levelPrice();

int getNextLevelExp(int expType, int currentLevel); // what the level asks for; 0 if there is no such level
} // namespace UserHeroHelper
