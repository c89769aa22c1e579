#pragma once
#include "game/battle/board/DicePreset.h"
#include "game/battle/board/IntRect.h"
#include "game/battle/data/Traps.h"
#include "game/core/DataModelBase.h"

#include <string>

// A tile of the battle field. Those of the main layer are the board's cells and the scenery around them.
struct GridData {
    int x = 0, z = 0;
    int tileId = 0;
    int rotation = 0; // degrees about its vertical axis
    int active = 0;   // 1: a cell of the board
    int decoId = 0;
    int scaleX = 0; // -1 mirrors the decoration
    std::vector<int> diceIdList, trapIDList, keyIdList;
};

// What a zone's layout text says.
struct ZoneLayout {
    std::vector<GridData> zoneData; // the main layer, row by row
    IntRect activeZone;
    int activeZoneCount = 0; // the board's cells
    std::string planetAssetKey;
    std::vector<GridData> layer0XYData, layer0YZdata; // the walls behind and beside

    std::map<IntVector2, DicePreset> presetDices() const;
    IntVector2 presetKey() const; // (-1, -1) for none
    // Of several traps on a cell only the last one acts.
    ZoneTrapMap trapCells(const std::vector<ZoneTrap>& zoneTrapList) const;
    IntVector2 randomCell(Random& random) const; // of the board
};

// A battle field, a row of tbl_zone.
struct Zone : DataModelBase {
    enum class ZoneType { WoodLand = 1, IceLand, FireLand, ThunderLand, Forest, Dungeon, Temple };

    int zone_id = 0, type = 0;
    std::string name, data;
    FIELDS(Zone, DataModelBase, zone_id, name, type, data)

    ZoneType real_type() const { return static_cast<ZoneType>(type); }
    ZoneLayout getParsedZoneData() const; // throws if the layout is malformed
};

// How a tile looks, a row of tbl_tile.
struct TileData : DataModelBase {
    int tile_id = 0, type = 0;
    std::string asset_key; // its picture
    FIELDS(TileData, DataModelBase, tile_id, type, asset_key)
};

// A flat prop that stands on tiles, a row of tbl_decoration.
struct DecorationData : DataModelBase {
    int decoration_id = 0, type = 0;
    std::string asset_key;
    int centerX = 0, centerY = 0, width = 0, height = 0;
    FIELDS(DecorationData, DataModelBase, decoration_id, type, asset_key, centerX, centerY, width, height)
};

// Everything static about a battle's field.
struct BattleField {
    Zone zone;
    ZoneLayout layout;
    std::vector<TileData> tiles;             // all looks of tiles
    std::vector<DecorationData> decorations; // all there are; the layout says which stand where
    std::vector<ZoneTrap> zoneTrapList;      // all kinds of traps; the layout says which lie where
};
