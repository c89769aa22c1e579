/*
 * Derives which themes and maps are open, and how far they are explored, from progress kept in the
 * local store under each map's id. Completion is a flag and exploration a percentage, held under
 * separate file types. Nothing is cached here, so each call reflects the store as it is.
 */
#include "game/model/StageAvailability.h"

#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/LocalSettingData.h"

#include <algorithm>
#include <cmath>

namespace {
int explored(const MapDataPtr& map) { // percent
    return UserDefaultZManager::GetInstance().Load<int>(std::to_string(map->map_id), FileType::MapExploration);
}
} // namespace

bool ThemeHelper::checkThemeAvailable(int themeId) {
    return std::ranges::any_of(LocalSettingData::current()->mapList, [=](auto& map) {
        // One open map of difficulty 1 is enough to open the theme.
        return map->theme_id == themeId && map->difficulty == 1 && checkMapAvailable(*map);
    });
}

bool ThemeHelper::checkMapAvailable(const MapData& map) {
    auto* needed = map.mapRequirement.requirementDict.if_contains("map");
    // No "map" entry, one that is no array and an empty array all leave the map open; otherwise a
    // single uncompleted id closes it.
    return !needed || !needed->is_array() || std::ranges::all_of(needed->get_array(), [](auto& id) {
        return UserDefaultZManager::GetInstance().Load<bool>(ObjectExtensions::ToText(id), FileType::MapCompletion);
    });
}

int ThemeHelper::calculateThemeExploration(const std::vector<MapDataPtr>& mapList) {
    if (mapList.empty()) return 0;
    auto done = std::ranges::count_if(mapList, [](auto& map) { return explored(map) > 99; });
    // Partly explored maps count for nothing: with 100, 99 and 100 percent, 2 of 3 are done, and
    // 66.67 rounds to 67.
    return static_cast<int>(std::lrint(static_cast<float>(done) / static_cast<float>(mapList.size()) * 100));
}

bool ThemeHelper::checkAllMapisExplored(const std::vector<MapDataPtr>& mapList) {
    // The test for an empty list is needed because all_of is true for one.
    return !mapList.empty() && std::ranges::all_of(mapList, [](auto& map) { return explored(map) != 0; });
}
