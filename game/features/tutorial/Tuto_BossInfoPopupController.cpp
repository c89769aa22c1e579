/*
 * Fills a popup with the facts of one mission as it is shown: name, explored share, turn limit,
 * boss and drops, read from map and its theme.
 */
#include "game/features/tutorial/Tuto_BossInfoPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"
#include "game/features/missions/StageEntrance.h"
#include "game/features/missions/StageFinds.h"
#include "game/model/LocalSettingData.h"

#include <fmt/format.h>

COMPONENT(Tuto_BossInfoPopupController)

void Tuto_BossInfoPopupController::showPopUp() {
    auto theme = LocalSettingData::current()->themeList.find(map->theme_id);
    // A theme that isn't found counts as normal, and the mission's name stands alone; a special
    // one gives "theme-name".
    bool special = theme && theme->missionThemeType != MissionThemeType::Normal;
    std::string name = localised(map->name);
    missionLabel->setText(special ? fmt::format("{}-{}", localised(theme->name), name) : name);
    exploreLabel->setText(filled(localised("[[common_explore_rate]]"), {std::to_string(map->exploration)}));
    challengeValueLabel->setText(turnsText(map->turn_limit));
    bossInfoNode->init(map->display_enemy_id);
    showDrops(*rewardGrid, *map);
}
