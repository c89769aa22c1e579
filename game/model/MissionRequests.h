#pragma once
#include "game/model/MapProgress.h"
#include "game/model/WorldBoss.h"
#include "game/net/Request.h"

#include <limits>

// How often stages have been finished, such as those of a tower: ("t", {theme ids}); all with an empty kind.
struct MapProgressReply {
    std::vector<MapProgress> mapProgressList;
    std::int64_t endTs = std::numeric_limits<std::int64_t>::max(); // when the counts start anew
};
Request<MapProgressReply> ActionGetMapProgressList(std::string_view kind, const std::vector<int>& ids);

Request<std::vector<WorldBoss>> ActionWorldBossList();
Request<WorldBossInfo> ActionUserWorldBossInfo(int world_boss_id);

// Marks a step of the tutorial as finished at once; the server is sent the whole set.
Request<void> ActionUpdateTutorialStep(int checkpoint);

// Spends a key.
Request<void> ActionUnlockTheme(int theme_id);
Request<void> ActionGetUserThemeList(const std::vector<int>& theme_ids); // all with an empty list
