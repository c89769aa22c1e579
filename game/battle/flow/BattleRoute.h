#pragma once
#include "game/battle/data/InGameData.h"

// A mission is fought along a route of districts: the battles and chests in the order of their distance from the start,
// then the fights against the boss, then the end.
std::vector<int> generateBattleRoute(InGameData& inGameData); // counts the battles of each kind as well
void setDistrict(InGameData& inGameData, District& district); // makes it current; its enemies come to the battle

// Which districts a won battle has explored, and how much of the map that makes
void updateExploration(InGameData& inGameData, bool missionCompleted);
void rememberProgress(const InGameData& inGameData); // of a won mission, in the player's files
