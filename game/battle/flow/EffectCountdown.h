#pragma once
#include "game/battle/data/InGameData.h"

// Lasting effects and their ends.

// A round has passed: for the shields against statuses …
void updateStateShieldCD(InGameData& inGameData);
// … and, once the skills have answered the round's end, for all else but traps. True if an effect on a character ran
// out, so that hit points follow.
bool updateSkillEffectCD(InGameData& inGameData);

// What skills have put on a hero, but for leader skills, doesn't outlast a battle or a continue.
void clearHeroEffects(InGame_Hero& hero);
// At the end of a battle only the team-wide effects without any duration stay.
void clearGlobalEffects(InGameGlobalSkillEffectData& effects);
