#pragma once
#include "engine/data/OrderedMap.h"
#include "game/battle/data/BossZone.h"
#include "game/model/MapData.h"

// The stage that a mission was started on, with the districts of that run.
struct Map : MapData {
    int map_size = 0; // side length of the grid of districts
    int start_district_id = 0;
    std::vector<int> end_district_id_List;
    OrderedMap<int, District> districtDict; // as the data lists them: the first boss and the first end make the route
    std::map<std::string, Link> linkDict;   // by the ids of two districts, "3|4"
    std::vector<BossZone> bossZoneList;     // one for each boss district
    std::vector<int> enterMap_DialogDataList, leaveMap_DialogDataList; // dialog ids
    Reward mapReward;
    int mapCoin = 0;
    int exploration = 0; // percentage
    FIELDS(Map, MapData, map_size, start_district_id, end_district_id_List, districtDict, linkDict, bossZoneList,
           enterMap_DialogDataList, leaveMap_DialogDataList, mapReward, mapCoin, exploration)

    Map() = default;
    explicit Map(const MapData& stage) : MapData(stage) {}
    // From the game-start reply; throws if the data is malformed
    void parsingMapData(const Dict& mapDataDict, const Dict& allSkillDataDict);
    void parsingMapRewardAndCoinPool(const Dict& mapRewardDict, int coinPool) {
        mapReward = Reward(mapRewardDict);
        mapCoin = coinPool;
    }
    District* GetDistrict(int id);

private:
    void parseDialogs(const Dict& dialogs);
};
