/*
 * Turns the JSON of a started stage into districts, boss zones, links and dialog lists. The
 * enemies of the whole map are read from the database in one batch, and districts and boss zones
 * then take theirs from that result. The order matters: zones are found by walking the neighbour
 * ids of districts that are already parsed, and the dialogs come last because some of them are
 * hung on a zone.
 */
#include "game/battle/data/Map.h"

#include "game/battle/data/EnemyData.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/JsonText.h"
#include "game/model/Entries.h"

using namespace ObjectExtensions;

namespace {
// Every enemy that the districts' battles and the boss zones' minions name, once
std::vector<DatabaseZManager::Parameter> enemyIds(const Dict& districts) {
    std::vector<DatabaseZManager::Parameter> ids;
    auto add = [&](const Value& enemy) {
        DatabaseZManager::Parameter id = ToInt(enemy.at("enemy_id"));
        if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    };
    // A boss minion's record lies one level deeper than a district's enemy, under "_v".
    for (auto& [key, district] : districts) {
        auto& entry = district.as_object();
        for (auto& [position, enemy] : objectAt(entry, "enemy")) add(enemy);
        for (auto& minion : listAt(objectAt(entry, "boss_minion_pool"), "pool")) add(minion.at("_v"));
    }
    return ids;
}

// The boss and bosszone districts that hang together with the boss's, in the order of a walk from there
void collectBossZone(Map& map, int districtId, std::vector<int>& zone) {
    // The walk ends at an unknown id, at a district outside boss zones and at one already listed.
    // The last check stops the recursion, since neighbours name each other.
    auto* district = map.GetDistrict(districtId);
    if (!district || !district->inBossZone() || std::ranges::find(zone, districtId) != zone.end()) return;
    zone.push_back(districtId);
    for (int id : district->neighbourDistrictId) collectBossZone(map, id, zone);
}
} // namespace

District* Map::GetDistrict(int id) {
    // A lookup with [] would add an empty district for an unknown id.
    auto found = districtDict.find(id);
    return found == districtDict.end() ? nullptr : &found->second;
}

void Map::parsingMapData(const Dict& mapDataDict, const Dict& allSkillDataDict) {
    readEntries(mapDataDict, "size", map_size, "start", start_district_id);
    end_district_id_List = convertedList<int>(mapDataDict.at("end").as_array());

    auto& districts = mapDataDict.at("district").as_object();
    auto enemies = DatabaseZManager::getDataFromDB<EnemyData>(QueryEnum::GetEnemyByEnemyId_Batch, enemyIds(districts));
    // Emptied first, so that a second call leaves nothing of the earlier map behind.
    districtDict.clear();
    for (auto& [key, entry] : districts) {
        int id = ToInt(Value(key));
        auto& district = districtDict[id];
        district.districtId = id;
        district.parsingJsonData(entry.as_object(), enemies, allSkillDataDict);
    }

    // This needs a pass of its own: the walk from a boss follows neighbours that may stand later
    // in the data.
    bossZoneList.clear();
    for (auto& [key, entry] : districts) {
        auto& district = districtDict[ToInt(Value(key))];
        if (district.type != District::DistrictType::boss) continue;
        std::vector<int> zone;
        collectBossZone(*this, district.districtId, zone);
        bossZoneList.emplace_back().initWithDistrict(district, entry.as_object(), std::move(zone), enemies,
                                                     allSkillDataDict);
    }

    linkDict.clear();
    for (auto& [key, entry] : mapDataDict.at("link").as_object())
        linkDict[std::string(key)].parsingJsonData(entry.as_object());

    // Must follow the filling of bossZoneList, or the dialogs of zones would find no zone and be
    // dropped.
    parseDialogs(parseJsonObject(dialog));
}

void Map::parseDialogs(const Dict& dialogs) {
    for (auto& [moment, entry] : dialogs) {
        if (moment == "enter_map") enterMap_DialogDataList = convertedList<int>(entry.at("1").as_array());
        if (moment == "leave_map") leaveMap_DialogDataList = convertedList<int>(entry.at("1").as_array());
        // The map's own dialogs lie under the key "1", those of zones under district ids.
        if (moment != "enter_boss_zone" && moment != "boss_killed") continue;
        for (auto& [district, ids] : entry.as_object()) {
            // The id may be that of any district the zone holds. If two ids fall into the same
            // zone, the later list replaces the earlier one.
            auto zone = std::ranges::find_if(bossZoneList,
                                             [id = ToInt(Value(district))](auto& zone) { return zone.holds(id); });
            if (zone == bossZoneList.end()) continue;
            (moment == "boss_killed" ? zone->bossKilled_DialogDataList : zone->enterBossZone_DialogDataList) =
                convertedList<int>(ids.as_array());
        }
    }
}
