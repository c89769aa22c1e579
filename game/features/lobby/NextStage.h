#pragma once
#include "engine/scene/Routine.h"

// The first stage of the player's road that he hasn't finished, or a given one, with his first team and no helper
Routine startNextStage(int map_id = 0);
