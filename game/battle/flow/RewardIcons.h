#pragma once
#include "game/battle/flow/BattleDisplay.h"

// The items and heroes of a reward as the battle shows them. Raises the run's counters of what was won.
std::vector<ShownReward> takeRewards(const Reward& reward, InGameData& inGameData);
