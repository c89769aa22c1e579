#pragma once
#include "game/model/MapRequirement.h"
#include "game/model/Reward.h"

// A stage, a row of tbl_map
struct MapData : DataModelBase {
    int map_id = 0, theme_id = 0;
    int difficulty = 0; // from 1
    int x = 0, y = 0;   // of its node on the older mission screens
    std::string path, requirement, name, display_reward;
    int display_enemy_id = 0;
    std::string display_enemy_id_list;
    int turn_limit = 0;
    std::string turn_limit_reward, dialog, continue_requirement, extra;
    int energy = 0;

    // Made of the columns above
    std::vector<int> pathList, displayEnemyIdList;
    MapRequirement mapRequirement;
    Reward displayReward;
    std::vector<Reward> challengeRewardList;
    int continueReuireCredits = -1; // the price of a continue, -1 for none
    std::string gameOverAssetKey;
    FIELDS(MapData, DataModelBase, map_id, theme_id, difficulty, x, y, path, requirement, name, display_reward,
           display_enemy_id, display_enemy_id_list, turn_limit, turn_limit_reward, dialog, continue_requirement, extra,
           energy, pathList, displayEnemyIdList, mapRequirement, displayReward, challengeRewardList,
           continueReuireCredits, gameOverAssetKey)

protected:
    void parse() override;
};

using MapDataPtr = std::shared_ptr<const MapData>;
