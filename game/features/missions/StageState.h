#pragma once
#include "game/model/MapData.h"
#include "game/model/Theme.h"
#include "game/model/UserTheme.h"

enum class StageMark { None, New, Clear };

// How a stage stands for the player
struct StageState {
    bool reached = false; // the stages before it are finished
    bool usedUp = false;  // the land's games of today are
    bool closed = false;  // the land's time is over
    int exploration = 0;  // percentage
    StageMark mark{};
    MapDataPtr finishFirst; // what isn't reached waits for this one

    StageState(const Theme& theme, const MapData& map, const UserTheme* own);
    bool isOpen() const { return reached && !usedUp && !closed; }
};

MapDataPtr unfinishedBefore(const MapData& map); // the first stage that must be finished before; null if all are
