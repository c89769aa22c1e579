/*
 * Answers whether a theme has a bonus running, what that does to a stage's energy cost, and
 * whether themes and stages are open or explored. The bonus questions share one search of the
 * ThemeBonusList held by InfoController, while completion and exploration are read from the stored
 * files of UserDefaultZManager. Results aren't cached here, so an answer reflects the data at the
 * time of the call.
 */
#include "game/model/ThemeHelper.h"

#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"

#include <algorithm>
#include <cmath>

namespace {
template <class Test> std::shared_ptr<const ThemeBonus> runningBonus(int theme_id, Test&& fits) {
    auto bonuses = InfoController::GetInstance().getInstanceInfo<ThemeBonusList>();
    if (!bonuses) return nullptr;
    // If several bonuses fit, their order in the list decides, not their value.
    auto found = std::ranges::find_if(
        *bonuses, [&](auto& bonus) { return bonus->themeId == theme_id && fits(*bonus) && bonus->eventValid(); });
    return found == bonuses->end() ? nullptr : *found;
}

int explorationOf(const MapDataPtr& map) {
    return UserDefaultZManager::GetInstance().Load<int>(std::to_string(map->map_id), FileType::MapExploration);
}
} // namespace

std::shared_ptr<const ThemeBonus> ThemeHelper::currentBonus(int theme_id) {
    return runningBonus(theme_id, [](auto&) { return true; });
}

bool ThemeHelper::checkThemeBonus(const Theme& theme) {
    return currentBonus(theme.theme_id) != nullptr;
}

// Without a running bonus of this type the result is 1, so callers can multiply by it
// unconditionally.
float ThemeHelper::getThemeBonusValue(int theme_id, int type) {
    auto bonus = runningBonus(theme_id, [type](auto& bonus) { return bonus.type == type; });
    return bonus ? bonus->eventValue : 1;
}

// Halves round to the even neighbour in the default rounding mode: 5 energy at a rate of 0.5 is
// 2.5 and costs 2, while 7 gives 3.5 and costs 4.
int ThemeHelper::energyCost(int energy, int theme_id) {
    return static_cast<int>(
        std::nearbyint(static_cast<float>(energy) * getThemeBonusValue(theme_id, ThemeBonus::energyCostKind)));
}

bool ThemeHelper::checkThemeAvailable(int themeId) {
    auto settings = LocalSettingData::current();
    // One reachable stage of difficulty 1 opens the theme; stages of other difficulties don't
    // count.
    return std::ranges::any_of(settings->mapList, [themeId](auto& map) {
        return map->theme_id == themeId && map->difficulty == 1 && checkMapAvailable(*map);
    });
}

// A stage with an empty list of required maps is available, because all_of holds for an empty
// range.
bool ThemeHelper::checkMapAvailable(const MapData& map) {
    return std::ranges::all_of(listAt(map.mapRequirement.requirementDict, "map"), [](auto& id) {
        return UserDefaultZManager::GetInstance().Load<bool>(ObjectExtensions::ToText(id), FileType::MapCompletion);
    });
}

int ThemeHelper::calculateThemeExploration(std::span<const MapDataPtr> maps) {
    if (maps.empty()) return 0;
    // Only stages above 99 count, so partial exploration adds nothing: of three stages at 100, 100
    // and 60, two count and the result is 67.
    auto explored = std::ranges::count_if(maps, [](auto& map) { return explorationOf(map) > 99; });
    return static_cast<int>(std::nearbyint(static_cast<float>(explored) / static_cast<float>(maps.size()) * 100));
}

// An empty list counts as not explored; all_of alone would say true.
bool ThemeHelper::checkAllMapisExplored(std::span<const MapDataPtr> maps) {
    return !maps.empty() && std::ranges::all_of(maps, [](auto& map) { return explorationOf(map) != 0; });
}
