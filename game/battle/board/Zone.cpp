/*
 * Parses a zone's JSON into a ZoneLayout: the floor tiles with their traps, dice and keys, the
 * active area, and two walls. The other methods then read zoneData to answer where preset dice,
 * the key and traps belong, or to draw a cell by chance. Floor cells use the row as x and the
 * column as z throughout. Required keys are read with at, which throws if they are missing;
 * optional ones fall back to 0 or an empty list.
 */
#include "game/battle/board/Zone.h"

#include "game/core/ObjectExtensions.h"

#include <boost/json/parse.hpp>

using ObjectExtensions::ToInt;

namespace {
int optionalInt(const Dict& source, std::string_view key) {
    auto* value = source.if_contains(key);
    return value ? ToInt(*value) : 0;
}

std::vector<int> optionalList(const Dict& source, std::string_view key) {
    std::vector<int> list;
    if (auto* value = source.if_contains(key))
        for (auto& entry : value->as_array()) list.push_back(ToInt(entry));
    return list;
}

std::vector<GridData> wall(const Value& rows) {
    std::vector<GridData> tiles;
    // Rows count down from here, so the first lies at z 2, the third at 0 and a fourth would lie
    // at -1.
    int z = 2; // the first row is the highest
    for (auto& row : rows.as_array()) {
        int x = 0;
        for (auto& tile : row.as_array())
            tiles.push_back(
                {.x = x++, .z = z, .tileId = ToInt(tile.at("tileId")), .rotation = ToInt(tile.at("rotate"))});
        --z;
    }
    return tiles;
}
} // namespace

ZoneLayout Zone::getParsedZoneData() const {
    Value parsed = boost::json::parse(data);
    auto& source = parsed.as_object();
    ZoneLayout layout;
    int size = ToInt(source.at("activezone"));
    layout.activeZone = {0, 0, size, size, {}};
    int rows = ToInt(source.at("mapHeight")), columns = ToInt(source.at("mapWidth"));
    // mapHeight and mapWidth are end indices, not lengths: startY 1 with mapHeight 8 reads rows 1
    // to 7.
    for (int row = ToInt(source.at("startY")); row < rows; ++row)
        for (int column = ToInt(source.at("startX")); column < columns; ++column) {
            // Rows and columns are objects keyed by decimal text, not arrays, hence to_string.
            auto& cell = source.at("layer0Data").at(std::to_string(row)).at(std::to_string(column)).as_object();
            GridData tile{.x = row, .z = column};
            tile.tileId = ToInt(cell.at("tileId"));
            // Floor tiles are turned back by 90 degrees; wall tiles keep their rotation as read.
            tile.rotation = ToInt(cell.at("rotate")) - 90;
            tile.active = ToInt(cell.at("active"));
            tile.decoId = optionalInt(cell, "decoId");
            tile.scaleX = optionalInt(cell, "scaleX");
            tile.trapIDList = optionalList(cell, "trapId");
            tile.diceIdList = optionalList(cell, "diceId");
            tile.keyIdList = optionalList(cell, "keyId");
            if (tile.active)
                ++layout.activeZoneCount;
            else
                layout.activeZone.disabledArea.push_back({row, column});
            // Inactive tiles are kept here as well; only disabledArea sets them apart.
            layout.zoneData.push_back(std::move(tile));
        }
    if (auto* planet = source.if_contains("planet_asset_key"))
        layout.planetAssetKey = ObjectExtensions::ToText(*planet);
    layout.layer0XYData = wall(source.at("layer0XYData"));
    layout.layer0YZdata = wall(source.at("layer0YZData"));
    return layout;
}

std::map<IntVector2, DicePreset> ZoneLayout::presetDices() const {
    // If a tile lists several dice, the first one counts.
    std::map<IntVector2, DicePreset> presets;
    for (auto& tile : zoneData)
        if (!tile.diceIdList.empty()) presets[{tile.x, tile.z}] = static_cast<DicePreset>(tile.diceIdList[0]);
    return presets;
}

IntVector2 ZoneLayout::presetKey() const {
    // The first tile with a key wins, in the order in which rows were read; (-1, -1) means that
    // there is none.
    for (auto& tile : zoneData)
        if (!tile.keyIdList.empty()) return {tile.x, tile.z};
    return {-1, -1};
}

ZoneTrapMap ZoneLayout::trapCells(const std::vector<ZoneTrap>& zoneTrapList) const {
    ZoneTrapMap cells;
    for (auto& tile : zoneData) {
        if (tile.trapIDList.empty()) continue;
        // The entry is made before the search, so a tile whose trap id isn't in zoneTrapList still
        // gets a cell with an empty list. Of several ids on a tile only the last counts.
        auto& traps = cells[{tile.x, tile.z}];
        for (auto& trap : zoneTrapList)
            if (trap.zone_trap_id == tile.trapIDList.back()) traps = {trap};
    }
    return cells;
}

IntVector2 ZoneLayout::randomCell(Random& random) const {
    std::vector<IntVector2> cells;
    // Contains leaves out disabled cells and tiles beyond the active square.
    for (auto& tile : zoneData)
        if (activeZone.Contains({tile.x, tile.z})) cells.push_back({tile.x, tile.z});
    return random.pick(cells);
}
