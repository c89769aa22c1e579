#pragma once
#include "game/net/Request.h"

Request<std::string> ActionGetHoroscopeInfo(); // what there is to say about the player's star sign
