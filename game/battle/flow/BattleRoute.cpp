/*
 * Plans the way through a stage and keeps track of it. generateBattleRoute puts the districts in
 * order, setDistrict makes one current and brings its enemies into the run, and updateExploration
 * turns the visits into a percentage that rememberProgress stores. Exploration grows from the
 * current district, so setDistrict has to come first.
 */
#include "game/battle/flow/BattleRoute.h"

#include "game/core/UserDefaultZManager.h"

#include <cmath>
#include <set>

using DistrictType = District::DistrictType;

namespace {
const District* firstOfType(const Map& map, DistrictType type) {
    for (auto& [id, district] : map.districtDict)
        if (district.type == type) return &district;
    return nullptr;
}

bool contains(const std::vector<int>& ids, int id) {
    return std::ranges::find(ids, id) != ids.end();
}
} // namespace

// Walks the districts breadth first, so nearer ones come earlier: if start 1 leads to battles 2
// and 3, and 2 leads to battle 4, the route begins 1, 2, 3, 4. Other types are passed through
// without being listed; boss fights and the end are appended afterwards.
std::vector<int> generateBattleRoute(InGameData& inGameData) {
    Map& map = *inGameData.map;
    std::vector<int> route, queue{map.start_district_id};
    std::set<int> seen{map.start_district_id};
    int normalBattles = 0, chestBattles = 0;
    // By index, because the queue grows inside the loop, which could invalidate iterators; seen
    // keeps circles from running forever.
    for (std::size_t i = 0; i < queue.size(); ++i) {
        auto* district = map.GetDistrict(queue[i]);
        if (!district) continue;
        bool normal = district->type == DistrictType::battle_1 || district->type == DistrictType::battle_2;
        bool chest = district->type == DistrictType::chest;
        normalBattles += normal;
        chestBattles += chest;
        if (normal || chest || district->type == DistrictType::start) route.push_back(district->districtId);
        for (int neighbour : district->neighbourDistrictId)
            if (seen.insert(neighbour).second) queue.push_back(neighbour);
    }
    inGameData.totalNormalBattles = normalBattles;
    inGameData.totalChestBattles = chestBattles;

    if (auto* boss = firstOfType(map, DistrictType::boss)) {
        auto zone = std::ranges::find_if(map.bossZoneList, [&](auto& zone) { return zone.holds(boss->districtId); });
        if (zone != map.bossZoneList.end()) {
            // The shorter list decides, which keeps the range below within bounds: 3 entries in
            // bossHpDivideList and 2 districts give 2 fights.
            auto fights = std::min(zone->bossHpDivideList.size(), zone->bossZoneDistrictList.size());
            route.insert(route.end(), zone->bossZoneDistrictList.begin(), zone->bossZoneDistrictList.begin() + fights);
            inGameData.totalBossBattles = static_cast<int>(fights);
        }
    }
    if (auto* end = firstOfType(map, DistrictType::end)) route.push_back(end->districtId);
    return route;
}

void setDistrict(InGameData& inGameData, District& district) {
    inGameData.currentDistrictId = district.districtId;
    switch (district.type) {
    case DistrictType::battle_1:
    case DistrictType::battle_2:
    case DistrictType::chest:
        inGameData.currentBossZoneIdx = -1;
        // Moves the enemies out, so the district is left with none and entering it again would
        // bring an empty list.
        inGameData.inGameEnemyList = std::exchange(district.inGameEnemyList, {});
        break;
    case DistrictType::boss:
    case DistrictType::bosszone: {
        inGameData.setCurrentBossZone(district.districtId);
        auto* zone = inGameData.currentBossZone();
        // Leaves the enemy list and checkedInGame as they were.
        if (!zone || zone->isBossDead()) return;
        zone->fightingWithBoss = true;
        inGameData.inGameEnemyList = zone->bossInGameEnemyListCopyWithDividedHp();
        break;
    }
    default: return;
    }
    inGameData.globalSkillEffectData.checkedInGame = false; // the skills that start a battle are due
}

void updateExploration(InGameData& inGameData, bool missionCompleted) {
    Map& map = *inGameData.map;
    auto& explored = inGameData.exploratedDistrictIdList;
    if (missionCompleted) {
        explored.clear();
        for (auto& [id, district] : map.districtDict)
            if (id != map.start_district_id && !contains(map.end_district_id_List, id)) explored.push_back(id);
        map.exploration = 100;
        return;
    }
    auto explore = [&](int id) {
        if (!contains(explored, id)) explored.push_back(id);
    };
    if (auto* current = inGameData.getCurrentDistrict(); current && !contains(explored, current->districtId)) {
        explore(current->districtId);
        if (current->inBossZone())
            for (auto& zone : map.bossZoneList)
                if (zone.holds(current->districtId)) {
                    std::ranges::for_each(zone.bossZoneDistrictList, explore);
                    break;
                }
    }
    int candidates = 0, found = 0;
    for (auto& [id, district] : map.districtDict) {
        using enum District::DistrictType;
        if (district.type == start || district.type == end || district.type == next || district.type == chest) continue;
        // While its boss lives, a visited boss district counts as a candidate but not as found.
        bool bossLives = std::ranges::any_of(
            map.bossZoneList, [&](auto& zone) { return zone.holds(district.districtId) && !zone.isBossDead(); });
        ++candidates;
        found += contains(explored, id) && !bossLives;
    }
    if (candidates == 0) return;
    float share = static_cast<float>(found) / static_cast<float>(candidates) * 100;
    // The value never falls here. Under the default rounding mode halves go to the even neighbour:
    // 1 of 8 gives 12.5 and thus 12, 3 of 8 gives 37.5 and thus 38.
    map.exploration = std::max(map.exploration, static_cast<int>(std::nearbyint(share)));
}

void rememberProgress(const InGameData& inGameData) {
    auto& files = UserDefaultZManager::GetInstance();
    auto stage = std::to_string(inGameData.map->map_id);
    if (inGameData.map->exploration > files.Load<int>(stage, FileType::MapExploration))
        files.Save(inGameData.map->exploration, stage, FileType::MapExploration);
    // Written at every call, whatever the exploration, so the call itself marks the stage as
    // completed.
    files.Save(true, stage, FileType::MapCompletion);
}
