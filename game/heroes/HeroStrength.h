#pragma once
#include "engine/ui/Label.h"
#include "game/model/UserHero.h"

// A hero's hit points and attack on their labels. The stars help heroes of the player's own sign: there what he has
// takes turns with what he would have without.
void ShowStrength(const UserHero& hero, Label& hp, Label& attack);
