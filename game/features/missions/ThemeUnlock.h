#pragma once
#include "engine/scene/Routine.h"
#include "game/model/Theme.h"

// Asks whether a key may open the land, and opens it for its time: whether it did.
Returning<bool> unlockTheme(ThemePtr theme);
