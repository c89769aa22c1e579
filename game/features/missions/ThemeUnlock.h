#pragma once
#include "engine/scene/Routine.h"
#include "game/model/Theme.h"

// Asks whether a key may open the land, and opens it for its time; `opened` stays false if nothing came of it.
Routine unlockTheme(ThemePtr theme, bool& opened);
