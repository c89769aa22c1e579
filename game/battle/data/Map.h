#pragma once
#include "game/battle/data/BossZone.h"
#include "game/core/DataModelBase.h"
#include "game/model/MapRequirement.h"

// A stage: its row of tbl_map and, on the record that a mission was started with, the districts of that run.
struct Map : DataModelBase {
    int map_id = 0, theme_id = 0;
    int difficulty = 0; // from 1
    int x = 0, y = 0;   // of its node on the older mission screens
    std::string path, requirement, name, display_reward;
    int display_enemy_id = 0;
    std::string display_enemy_id_list;
    int turn_limit = 0;
    std::string turn_limit_reward, dialog, continue_requirement, extra;
    int energy = 0;

    // Made of the texts above by init
    std::vector<int> pathList, displayEnemyIdList;
    MapRequirement mapRequirement;
    Reward displayReward;
    std::vector<Reward> challengeRewardList;
    int continueReuireCredits = -1; // the price of a continue, -1 for none
    std::string gameOverAssetKey;

    // The run
    int map_size = 0; // side length of the grid of districts
    int start_district_id = 0;
    std::vector<int> end_district_id_List;
    std::map<int, District> districtDict;
    std::map<std::string, Link> linkDict;                              // by the ids of two districts, "3|4"
    std::vector<BossZone> bossZoneList;                                // one for each boss district
    std::vector<int> enterMap_DialogDataList, leaveMap_DialogDataList; // dialog ids
    Reward mapReward;
    int mapCoin = 0;
    int exploration = 0; // percentage
    FIELDS(Map, DataModelBase, map_id, theme_id, difficulty, x, y, path, requirement, name, display_reward,
           display_enemy_id, display_enemy_id_list, turn_limit, turn_limit_reward, dialog, continue_requirement, extra,
           energy, pathList, displayEnemyIdList, mapRequirement, displayReward, challengeRewardList,
           continueReuireCredits, gameOverAssetKey, map_size, start_district_id, end_district_id_List, districtDict,
           linkDict, bossZoneList, enterMap_DialogDataList, leaveMap_DialogDataList, mapReward, mapCoin, exploration)

    void init(bool forceInit);
    // The run from the game-start reply; throws if the data is malformed
    void parsingMapData(const Dict& mapDataDict, const Dict& allSkillDataDict);
    void parsingMapRewardAndCoinPool(const Dict& mapRewardDict, int coinPool);
    District* GetDistrict(int id);
};
