#pragma once
#include "game/model/MapData.h"
#include "game/model/MissionThemeType.h"
#include "game/model/Theme.h"

// The ways to missions that several screens share, and links as data
namespace MissionRoad {
// The mission screen at a theme, or with -1 at a kind of themes; a locked kind is told instead.
void openTheme(MissionThemeType type, int themeId);
void openMissions(MissionThemeType type = MissionThemeType::Normal, int themeId = -1, int mapID = -1,
                  bool gameEnd = false);

bool validThemeWithLockCheck(int themeId); // can it be played now
// The stage after this one; in normal themes the search goes on into the next theme. Null if there is none.
MapDataPtr TryGetNextMap(MissionThemeType type, int theme_id, int map_id);

// Whether this one can be played now. If not, the player is told what unlocks it, or finds himself at the missions.
bool goesOnTo(const MapDataPtr& next, MissionThemeType type);

void OnGoInMissionLayer(const Dict& incompleteRedirectDict); // where a task says it can be done
} // namespace MissionRoad
