#pragma once
#include "engine/data/Vectors.h"
#include "game/battle/data/InGameData.h"

#include <set>

enum class DistrictIconType { Start, End, Normal, Enemy, Chest_Close, Chest_Open, BossZone, Explorated, Null };
ENUMERATORS(DistrictIconType, Start, End, Normal, Enemy, Chest_Close, Chest_Open, BossZone, Explorated, Null)

// The board over which the party walks, as rules over the mission's run
namespace DistrictBoard {
// Where something stands, counted in half districts; links lie halfway between two.
struct Cell {
    int row = 0, column = 0;
};
Cell cellOf(const Map& map, int districtId);
Cell between(Cell one, Cell other);
glm::vec2 placeOf(Cell cell);
int depthOf(const Map& map, Cell cell); // what stands lower covers what stands higher

// The shortest way to a district, with both ends. It passes only over explored ones; empty if there is none.
std::vector<int> getShortestPath(const InGameData& run, int targetId);

// What the player sees: the icon of each district, and which ones lie in the light and can be tapped
struct Fog {
    std::map<int, DistrictIconType> icons;
    std::set<int> lit;
};
Fog fogOf(const InGameData& run);

std::vector<const District*> countedDistricts(const Map& map);  // all that belong to the map's percentage
bool explores(const InGameData& run, const District& district); // something happens on arrival
// Marks the current district, with all of its boss zone, and counts the map's percentage. Gives the coins found there.
int explore(InGameData& run);

std::vector<int> automaticTargets(const InGameData& run); // where to go next by itself, the best first
} // namespace DistrictBoard
