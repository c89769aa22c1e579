/*
 * Starts a mission on the given map or, for 0, on the first available normal map without a
 * completion mark.
 */
#include "game/features/lobby/NextStage.h"

#include "game/battle/view/BattleScene.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"

namespace {
int nextStage() {
    auto settings = LocalSettingData::current();
    int next = 1;
    for (auto& map : settings->mapList) {
        auto theme = settings->themeList.find(map->theme_id);
        if (!theme || theme->missionThemeType != MissionThemeType::Normal || !ThemeHelper::checkMapAvailable(*map))
            continue;
        // Set before the test, so if all are finished the last one is played again; with none
        // available it stays 1.
        next = map->map_id;
        if (!UserDefaultZManager::GetInstance().Load<bool>(std::to_string(next), FileType::MapCompletion)) break;
    }
    return next;
}
} // namespace

Routine startNextStage(int map_id) {
    return BattleScene::GetInstance().startMission({.map_id = map_id ? map_id : nextStage()});
}
