/*
 * Works out in one go, from saved progress, the land's time and the player's daily count, how a
 * stage stands, as a snapshot that has to be built anew after a change.
 */
#include "game/features/missions/StageState.h"

#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeAccess.h"
#include "game/model/ThemeHelper.h"

namespace {
StageMark markOf(MissionThemeType kind, int exploration) {
    // Any exploration other than 0 is enough for Clear: 5 percent in a Normal land gives it.
    if (exploration == 0) return StageMark::New;
    bool daily = kind == MissionThemeType::Newbie || kind == MissionThemeType::Junior;
    return daily ? StageMark::None : StageMark::Clear;
}
} // namespace

// mark is computed from the member exploration, so exploration must stay declared before it in the
// class. A daily limit of 0 means no limit.
StageState::StageState(const Theme& theme, const MapData& map, const UserTheme* own)
    : reached(ThemeHelper::checkMapAvailable(map)),
      usedUp(own && own->game_limit_daily > 0 && own->game_count_daily >= own->game_limit_daily),
      closed(ThemeAccess(theme).isOutOfTime()),
      exploration(UserDefaultZManager::GetInstance().Load<int>(std::to_string(map.map_id), FileType::MapExploration)),
      mark(markOf(theme.missionThemeType, exploration)),
      finishFirst(unfinishedBefore(map)) {}

MapDataPtr unfinishedBefore(const MapData& map) {
    for (auto& id : listAt(map.mapRequirement.requirementDict, "map"))
        if (!UserDefaultZManager::GetInstance().Load<bool>(ObjectExtensions::ToText(id), FileType::MapCompletion))
            return LocalSettingData::current()->mapList.find(ObjectExtensions::ToInt(id));
    return nullptr;
}
