#pragma once
#include "game/model/MapData.h"

// Which themes and stages are open by the stages completed before, and how much of them the player has seen.
namespace ThemeHelper {
bool checkThemeAvailable(int themeId); // through a stage of its first difficulty
bool checkMapAvailable(const MapData& map);
int calculateThemeExploration(const std::vector<MapDataPtr>& mapList); // the percentage of stages fully explored
bool checkAllMapisExplored(const std::vector<MapDataPtr>& mapList);    // each at least a little
} // namespace ThemeHelper
