#pragma once
#include "engine/data/Value.h"

#include <string>

struct EndGameTempData;
struct InGameData;

// The screen at which the player comes into the lobby, after a mission or from the title
struct Arrival {
    std::string screen = "LobbyLayer";
    Dict values;
    bool featureOpens = false; // the last stage has opened one
};
Arrival arrivalAt(const EndGameTempData* ended, const InGameData* lastMission, int tutor_step);
