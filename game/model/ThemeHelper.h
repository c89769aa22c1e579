#pragma once
#include "game/model/MapData.h"
#include "game/model/ThemeBonus.h"

#include <span>

// What the screens ask of themes and their stages
namespace ThemeHelper {
std::shared_ptr<const ThemeBonus> currentBonus(int theme_id); // the first that runs on it; null if none does
bool checkThemeBonus(const Theme& theme);
float getThemeBonusValue(int theme_id, int type); // of the first of a kind that runs, or 1
int energyCost(int energy, int theme_id);         // of a stage, with the theme's bonus

// Can it be reached, by the stages that must be completed before
bool checkThemeAvailable(int themeId);
bool checkMapAvailable(const MapData& map);
int calculateThemeExploration(std::span<const MapDataPtr> maps); // percentage of them that is fully explored
bool checkAllMapisExplored(std::span<const MapDataPtr> maps);    // each at least in part
} // namespace ThemeHelper
