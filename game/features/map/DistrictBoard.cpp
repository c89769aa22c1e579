/*
 * Works out the rules of the map board from the run and its map; only explore() changes them. Ids
 * become cells, and cells become places and depths. Paths, fog and automatic targets are all read
 * from the explored list that explore() extends, so they have to be asked for again after it.
 * explores() belongs before explore(), which marks the district as explored. A boss zone is
 * explored as a whole, yet most rules treat it differently while its boss hides.
 */
#include "game/features/map/DistrictBoard.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

using DistrictType = District::DistrictType;

namespace {
bool holds(const std::vector<int>& ids, int id) {
    return std::ranges::find(ids, id) != ids.end();
}
const BossZone* zoneOf(const Map& map, int districtId) {
    auto found = std::ranges::find_if(map.bossZoneList, [&](auto& zone) { return zone.holds(districtId); });
    return found == map.bossZoneList.end() ? nullptr : &*found;
}
bool bossHides(const BossZone& zone) { // the party looks for it
    return zone.isStartedThisBossZone() && !zone.isBossDead();
}
int nearest(double value) { // a half goes to the even neighbour
    return static_cast<int>(std::nearbyint(value));
}
using Index = std::unordered_map<int, const District*>;
// The pointers lead into the map's dictionary, so an index is good only while the map lives and
// its districts stay in place.
Index indexOf(const Map& map) {
    Index index;
    for (auto& [id, district] : map.districtDict) index.emplace(id, &district);
    return index;
}
} // namespace

// Ids count from 1, row by row, and doubling leaves the odd cells to the links. With a side of 5,
// id 7 lies in the second row and second column, which is cell {2, 2}.
DistrictBoard::Cell DistrictBoard::cellOf(const Map& map, int districtId) {
    int side = std::max(map.map_size, 1);
    return {(districtId - 1) / side * 2, (districtId - 1) % side * 2};
}

// {2, 2} and {2, 4} give {2, 3}. Cells of districts are even, so the halves come out exact.
DistrictBoard::Cell DistrictBoard::between(Cell one, Cell other) {
    return {(one.row + other.row) / 2, (one.column + other.column) / 2};
}

// Each cell is 200 units along a slanted axis: rows go right and raise y, columns go right and
// lower it. Cell {2, 0} lands near (353, 188).
glm::vec2 DistrictBoard::placeOf(Cell cell) {
    constexpr float slope = 0.5333f, step = 200;
    const float angle = std::atan(slope);
    return {static_cast<float>(cell.row + cell.column) * step * std::cos(angle),
            static_cast<float>(cell.row - cell.column) * step * std::sin(angle)};
}

// Depth grows as y falls. With a map_size of 5, cell {0, 8} gets 60 and cell {8, 0} gets -20.
int DistrictBoard::depthOf(const Map& map, Cell cell) {
    return (cell.column - cell.row - 1 + map.map_size) * map.map_size;
}

// Breadth first, so the first way that arrives is a shortest one.
std::vector<int> DistrictBoard::getShortestPath(const InGameData& run, int targetId) {
    auto districts = indexOf(*run.map);
    std::set<int> explored(run.exploratedDistrictIdList.begin(), run.exploratedDistrictIdList.end());
    // Serves both as the set of visited districts and as the way back. The 0 marks the start,
    // which works because ids count from 1.
    std::unordered_map<int, int> cameFrom{{run.currentDistrictId, 0}};
    std::vector<int> reached{run.currentDistrictId};
    for (std::size_t i = 0; i < reached.size() && !cameFrom.contains(targetId); ++i) {
        auto district = districts.find(reached[i]);
        // An unexplored district can be reached but not passed, so the target itself may be
        // unexplored.
        if (district == districts.end() || !explored.contains(reached[i])) continue;
        for (int neighbour : district->second->neighbourDistrictId)
            if (districts.contains(neighbour) && cameFrom.emplace(neighbour, reached[i]).second)
                reached.push_back(neighbour);
    }
    // Stays empty if the target wasn't reached; if the party already stands on it, the path is
    // that one id.
    std::vector<int> path;
    if (cameFrom.contains(targetId))
        for (int id = targetId; id != 0; id = cameFrom.at(id)) path.push_back(id);
    std::ranges::reverse(path);
    return path;
}

DistrictBoard::Fog DistrictBoard::fogOf(const InGameData& run) {
    using enum DistrictIconType;
    // Three passes whose order counts: icons by type, then light and icons around explored
    // districts, then the zones of hiding bosses, which take some of that back.
    auto districts = indexOf(*run.map);
    std::set<int> explored(run.exploratedDistrictIdList.begin(), run.exploratedDistrictIdList.end());
    Fog fog;
    for (auto& [id, district] : run.map->districtDict) {
        bool known = explored.contains(id);
        fog.icons[id] = district.type == DistrictType::start   ? Start
                        : district.type == DistrictType::end   ? End
                        : district.type == DistrictType::chest ? (known ? Chest_Open : Chest_Close)
                        : known                                ? Explorated
                                                               : Null;
    }
    for (int id : run.exploratedDistrictIdList) {
        auto district = districts.find(id);
        if (district == districts.end()) continue;
        fog.lit.insert(id);
        for (int neighbour : district->second->neighbourDistrictId) {
            auto next = districts.find(neighbour);
            if (next == districts.end()) continue;
            fog.lit.insert(neighbour);
            auto type = next->second->type;
            bool battle = type == DistrictType::battle_1 || type == DistrictType::battle_2;
            // Fills only icons that are still Null, so chests, ends and explored districts keep
            // theirs. A boss district gets light but no icon.
            if (fog.icons[neighbour] == Null && type != DistrictType::boss)
                fog.icons[neighbour] = battle ? Enemy : Normal;
        }
    }
    // Around a boss that hides it is dark again, but for where it may be.
    for (auto& zone : run.map->bossZoneList) {
        if (!bossHides(zone)) continue;
        // The whole zone goes dark before anything in it is lit again; in a single loop, later
        // districts would put out what the guess had lit.
        for (int id : zone.bossZoneDistrictList) fog.lit.erase(id);
        for (int id : zone.bossZoneDistrictList) {
            auto district = districts.find(id);
            if (district == districts.end()) continue;
            // explore() marks the whole zone as explored, so the pass above has lit its outer
            // neighbours too. They lose light and icon while the boss hides.
            for (int neighbour : district->second->neighbourDistrictId)
                if (districts.contains(neighbour) && !explored.contains(neighbour) && !zone.holds(neighbour)) {
                    fog.lit.erase(neighbour);
                    fog.icons[neighbour] = Null;
                }
            // Only the last guess and its neighbours in a boss zone are lit again, and those
            // neighbours get the BossZone icon.
            if (id != zone.previousGuessDistrictId) continue;
            fog.lit.insert(id);
            for (int neighbour : district->second->neighbourDistrictId)
                if (auto next = districts.find(neighbour); next != districts.end() && next->second->inBossZone()) {
                    fog.lit.insert(neighbour);
                    fog.icons[neighbour] = BossZone;
                }
        }
    }
    return fog;
}

std::vector<const District*> DistrictBoard::countedDistricts(const Map& map) {
    std::vector<const District*> counted;
    for (auto& [id, district] : map.districtDict)
        if (district.type != DistrictType::start && district.type != DistrictType::end &&
            district.type != DistrictType::next)
            counted.push_back(&district);
    return counted;
}

bool DistrictBoard::explores(const InGameData& run, const District& district) {
    if (district.type == DistrictType::end || !holds(run.exploratedDistrictIdList, district.districtId)) return true;
    // While the boss hides, an explored district of its zone counts again, unless it was the last
    // guess.
    auto* zone = district.inBossZone() ? zoneOf(*run.map, district.districtId) : nullptr;
    return zone && bossHides(*zone) && zone->previousGuessDistrictId != district.districtId;
}

int DistrictBoard::explore(InGameData& run) {
    auto* here = run.getCurrentDistrict();
    if (!here) return 0;
    Map& map = *run.map;
    auto counted = countedDistricts(map);
    auto& explored = run.exploratedDistrictIdList;
    int coins = 0;
    if (!holds(explored, here->districtId)) {
        explored.push_back(here->districtId);
        // Entering one district opens its whole zone, so that paths can cross it. The others are
        // then no longer new and bring no coins of their own.
        if (auto* zone = here->inBossZone() ? zoneOf(map, here->districtId) : nullptr)
            for (int id : zone->bossZoneDistrictList)
                if (!holds(explored, id)) explored.push_back(id);
        // Start, end and next bring nothing. With a mapCoin of 100 and 8 counted districts, 12.5
        // is rounded to 12.
        if (std::ranges::count(counted, here) > 0)
            coins = std::max(nearest(static_cast<double>(map.mapCoin) / static_cast<double>(counted.size())), 0);
        run.coinsCount += coins;
    }
    // From here on it also runs for a district explored before, so a call after the boss's death
    // renews the percentage without paying again.
    if (counted.empty()) return coins;
    auto found = std::ranges::count_if(counted, [&](auto* district) {
        auto* zone = zoneOf(map, district->districtId);
        // Districts of a zone count only once its boss is dead. Of 12 counted, with 6 explored and
        // 2 of those around a living boss, 4 remain, which makes 33 percent.
        return holds(explored, district->districtId) && (!zone || zone->isBossDead());
    });
    double share = static_cast<double>(found) / static_cast<double>(counted.size());
    // The percentage never falls below what was reached before.
    map.exploration = std::max(map.exploration, nearest(share * 100));
    return coins;
}

std::vector<int> DistrictBoard::automaticTargets(const InGameData& run) {
    const Map& map = *run.map;
    if (map.exploration >= 100) return map.end_district_id_List;
    auto* here = run.getCurrentDistrict();
    if (!here) return {};
    auto districts = indexOf(map);
    auto unexplored = [&](int id) { return districts.contains(id) && !holds(run.exploratedDistrictIdList, id); };
    std::vector<int> targets;
    auto* zone = run.currentBossZone();
    // The search for a hiding boss comes first, and one neighbour in the zone other than the last
    // guess is enough.
    if (zone && bossHides(*zone) && zone->holds(here->districtId))
        for (int id : here->neighbourDistrictId)
            if (districts.contains(id) && districts.at(id)->inBossZone() && id != zone->previousGuessDistrictId) {
                targets.push_back(id);
                break;
            }
    // Then an unexplored neighbour, then every unexplored counted district. The neighbour can
    // therefore stand in the list twice.
    if (auto next = std::ranges::find_if(here->neighbourDistrictId, unexplored);
        next != here->neighbourDistrictId.end())
        targets.push_back(*next);
    for (auto* district : countedDistricts(map))
        if (unexplored(district->districtId)) targets.push_back(district->districtId);
    return targets;
}
