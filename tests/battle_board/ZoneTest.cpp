/*
 * Parses one layout text and checks the tiles, the playable cells, the presets and the traps that
 * come out of it. The layout holds only trap ids; trapCells() looks them up in a list of traps,
 * each of which has to go through init() first so that its extra text becomes values.
 */
#include "game/battle/board/Zone.h"

#include <gtest/gtest.h>

namespace {
// 3 × 2 tiles, of which the first 2 × 2 are the board
const char* layoutText = R"({"startX": 0, "startY": 0, "mapWidth": 2, "mapHeight": "3", "activezone": 2,
    "planet_asset_key": "planet_3",
    "layer0Data": {
        "0": {"0": {"tileId": 19, "rotate": 90, "active": 1, "trapId": [3, 4]},
              "1": {"tileId": 20, "rotate": 0, "active": 0, "decoId": 7, "scaleX": -1}},
        "1": {"0": {"tileId": 19, "rotate": 90, "active": 1, "diceId": [16], "trapId": []},
              "1": {"tileId": 19, "rotate": 90, "active": 1, "keyId": [1], "trapId": [9]}},
        "2": {"0": {"tileId": 19, "rotate": 90, "active": 0}, "1": {"tileId": 19, "rotate": 90, "active": 0, "keyId": [1]}}},
    "layer0XYData": [[{"tileId": 1, "rotate": 90}, {"tileId": 2, "rotate": 0}], [{"tileId": 3, "rotate": 0}]],
    "layer0YZData": []})";
} // namespace

TEST(Zone, TheLayoutSaysWhereEverythingIs) {
    Zone zone;
    zone.data = layoutText;
    auto layout = zone.getParsedZoneData();
    ASSERT_EQ(layout.zoneData.size(), 6u);
    // Counted from the cells marked active, 0, 0 and 1, 0 and 1, 1, whatever "activezone" says in
    // the text.
    EXPECT_EQ(layout.activeZoneCount, 3);
    EXPECT_EQ(layout.planetAssetKey, "planet_3");
    auto& scenery = layout.zoneData[1];
    // The outer key is x and the inner one z. A rotate of 0 becomes -90 in this layer, while the
    // XY layer below keeps its 90.
    EXPECT_EQ((std::array{scenery.x, scenery.z, scenery.rotation, scenery.decoId, scenery.scaleX}),
              (std::array{0, 1, -90, 7, -1}));
    for (int x = -1; x < 4; ++x)
        for (int z = -1; z < 4; ++z)
            EXPECT_EQ(layout.activeZone.Contains({x, z}), (x == 0 && z == 0) || (x == 1 && (z == 0 || z == 1)));

    // The cell 2, 1 has a keyId as well, but it lies outside the board and is passed over.
    EXPECT_EQ(layout.presetKey(), IntVector2(1, 1));
    EXPECT_EQ(layout.presetDices(), (std::map<IntVector2, DicePreset>{{{1, 0}, DicePreset::Wind_Earth}}));
    ASSERT_EQ(layout.layer0XYData.size(), 3u);
    // The nested lists are laid out flat, the inner index becoming x and the outer one z, so the
    // third entry has z 1.
    EXPECT_EQ(layout.layer0XYData[1].x, 1);
    EXPECT_EQ(layout.layer0XYData[0].rotation, 90);
    EXPECT_EQ(layout.layer0XYData[2].z, 1);

    Random random(1);
    for (int i = 0; i < 20; ++i) EXPECT_TRUE(layout.activeZone.Contains(layout.randomCell(random)));
}

TEST(Zone, TheLastTrapOfACellActs) {
    Zone zone;
    zone.data = layoutText;
    std::vector<ZoneTrap> traps(2);
    traps[0].zone_trap_id = 3;
    traps[1].zone_trap_id = 4;
    traps[1].type = 5;
    // The numbers are quoted in the text and have to be read as 2 and 0.05 all the same.
    traps[1].extra = R"({"turn": "2", "hp_reduce": "0.05"})";
    for (auto& trap : traps) trap.init();
    auto cells = zone.getParsedZoneData().trapCells(traps);
    // The empty trapId list at 1, 0 makes no entry, whereas 1, 1 names an id and gets one, though
    // no trap has the id 9.
    ASSERT_EQ(cells.size(), 2u);
    ASSERT_EQ(cells.at({0, 0}).size(), 1u);
    TrapTriggeredEffect effect(cells.at({0, 0})[0], {0, 0}, {});
    EXPECT_EQ(effect.type, TrapType::Poison);
    EXPECT_EQ(effect.duration, 2);
    EXPECT_FLOAT_EQ(effect.hp_reduce, 0.05f);
    EXPECT_TRUE(cells.at({1, 1}).empty()) << "an unknown trap does nothing";
}
