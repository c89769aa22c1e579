/*
 * Builds boards from small battlefields made by hand and checks what the player gets to see and
 * touch: decorations, the looks of tiles with keys and traps, and the finger that plays. The field
 * comes first, then the controllers of the rules over its active zone, and build joins them with
 * the input. Its last argument is the cell of the key, {-1, -1} where the board has none. The
 * results are read from the view's objects and through its camera.
 */
#include "game/battle/view/board/BoardView.h"
#include "engine/assets/Atlases.h"
#include "engine/ui/Sprite.h"
#include "tests/ui/Content.h"

#include <gtest/gtest.h>

TEST(BoardView, DecorationsStandOnTheirTilesNearerOnesInFront) {
    ContentWorld world;
    InGameData run;
    auto field = std::make_shared<BattleField>();
    field->layout.activeZone = {0, 0, 7, 7, {}};
    field->layout.zoneData = {
        {.x = 1, .z = 5, .decoId = 3}, {.x = 2, .z = 0, .decoId = 3}, {.x = 3, .z = 0}, {.x = 4, .z = 0, .decoId = 9}};
    // The first entry keeps its default number, so that number 3 has to be found by decoration_id
    // and not by its position in the list.
    field->decorations.resize(2);
    field->decorations[1].decoration_id = 3;
    field->decorations[1].width = 20;
    field->decorations[1].height = 30;
    DiceController board(run, field->layout.activeZone, {});
    TrapController traps(run, board);
    auto& input = world.root().addChild("Input").add<InputController>();
    auto& view = world.root().addChild("Board").add<BoardView>();
    view.build(field, board, traps, input, {-1, -1});

    std::vector<Sprite*> props;
    view.object().forEachBelow([&](Object& object) {
        if (object.name == "Decoration") props.push_back(object.child(0).component<Sprite>());
    });
    ASSERT_EQ(props.size(), 2u) << "none without a number, none for an unknown one";
    // They come in the order of zoneData: the first stands at z = 5, the second at z = 0, which is
    // nearer to the player.
    EXPECT_GT(props[1]->depth(), props[0]->depth());
    // Three times the 20 by 30 of its row.
    EXPECT_EQ(props[0]->size(), glm::vec2(60, 90));
    EXPECT_FALSE(props[0]->object().activeSelf()) << "nobody has drawn it";
    // Both places are compared as the camera sees them, in parts of the screen, with more room up
    // and down than sideways.
    auto behind = view.camera().worldToViewport(props[0]->object().worldPosition());
    auto tile = view.camera().worldToViewport(view.placeOf({1, 5}));
    EXPECT_NEAR(behind.x, tile.x, 0.01f);
    EXPECT_NEAR(behind.y, tile.y, 0.05f);
}

TEST(BoardView, TilesShowTheirPicturesAndWhatWaitsOnThem) {
    ContentWorld world;
    auto atlas = std::make_shared<Atlas>();
    atlas->name = "dice";
    atlas->texture = Texture::white();
    // Each picture has an area of its own, so that the uv of a material tells which one a tile
    // shows.
    atlas->sprites["grass"].area = {{0, 0}, {1, 1}};
    atlas->sprites["edge"].area = {{0, 0}, {0.5f, 1}};
    atlas->sprites["tile"].area = {{0, 0}, {1, 0.5f}};
    world.service<Atlases>().add(atlas);
    InGameData run;
    auto field = std::make_shared<BattleField>();
    field->layout.activeZone = {0, 0, 3, 3, {{2, 0}}};
    // The third cell has no tileId and gets no mesh. The two before it and the one of layer0XYData
    // make the three counted below.
    field->layout.zoneData = {{.x = 0, .z = 0, .tileId = 1},
                              {.x = 1, .z = 0, .tileId = 1, .rotation = 90, .trapIDList = {3, 7}},
                              {.x = 2, .z = 0}};
    field->layout.layer0XYData = {{.x = 1, .z = 2, .tileId = 2}};
    for (auto [id, picture] : {std::pair(1, "grass"), {2, "edge"}}) {
        auto& tile = field->tiles.emplace_back();
        tile.tile_id = id;
        tile.asset_key = picture;
    }
    for (auto [id, type] : {std::pair(3, TrapType::HPDamage), {7, TrapType::Poison}}) {
        auto& trap = field->zoneTrapList.emplace_back();
        trap.zone_trap_id = id;
        trap.trap_type = type;
    }
    DiceController board(run, field->layout.activeZone, {});
    TrapController traps(run, board);
    auto& input = world.root().addChild("Input").add<InputController>();
    auto& view = world.root().addChild("Board").add<BoardView>();
    view.build(field, board, traps, input, {0, 0});

    auto tiles = view.object().componentsBelow<Mesh>();
    ASSERT_EQ(tiles.size(), 3u) << "a cell without a look stays open";
    auto &key = *tiles[0], &trap = *tiles[1], &edge = *tiles[2];
    auto picture = [&](const char* name) { return atlas->uvOf(*atlas->find(name)); };
    // Until it is opened, the key's cell hides its own look, the grass of tile 1, behind a glowing
    // picture.
    EXPECT_EQ(key.materials[0].uv, picture("tile"));
    EXPECT_GT(key.glow, 0);
    // A copy, since keyOpened changes this very material, and the second board is compared with
    // it.
    auto golden = key.materials[0];
    view.keyOpened();
    EXPECT_EQ(key.materials[0].uv, picture("grass"));
    EXPECT_EQ(key.glow, 0);
    // Traps 3 and 7 share the tile, which has one colour to show.
    EXPECT_EQ(trap.materials[0].colour, *Colour::fromText("#9450d8")) << "of the trap that acts";
    auto& other = world.root().addChild("Other Board").add<BoardView>();
    other.build(field, board, traps, input, {1, 0});
    // The same tile at {1, 0}, but here the key lies on it as well, and its look goes before that
    // of the traps.
    auto& both = *other.object().componentsBelow<Mesh>()[1];
    EXPECT_EQ(both.materials[0], golden) << "the chest opens on a trap";
    other.keyOpened();
    EXPECT_EQ(both.materials[0], trap.materials[0]) << "which stays";

    EXPECT_EQ(edge.materials[0].uv, picture("edge"));
    // The face of a lying tile points up; turned by this rotation it points along -z.
    glm::vec3 front = edge.object().worldRotation() * glm::vec3(0, 1, 0);
    EXPECT_NEAR(front.z, -1, 0.001f) << "it looks at the player";
    // Half a tile down and half a tile forward is the middle of an upright square that hangs from
    // the front edge.
    glm::vec3 below = edge.object().worldPosition() - trap.object().worldPosition();
    EXPECT_NEAR(glm::length(below - glm::vec3(0, -0.5f, -0.5f)), 0, 0.001f) << "right under the tile at the edge";
}

TEST(BoardView, AThumbThatHoldsThePhoneLeavesTheBoardToTheOtherHand) {
    ContentWorld world;
    InGameData run;
    auto field = std::make_shared<BattleField>();
    field->layout.activeZone = {0, 0, 7, 7, {}};
    DiceController board(run, field->layout.activeZone, {});
    TrapController traps(run, board);
    auto& game = world.root().addChild("Input").add<InputController>();
    game.init(board, traps);
    game.enableInput(true);
    auto& view = world.root().addChild("Board").add<BoardView>();
    view.build(field, board, traps, game, {-1, -1});
    // Puts a finger down where the camera shows the cell and lets one frame handle it. No finger
    // is lifted, so they add up as on a real screen.
    auto touch = [&](int finger, IntVector2 cell) {
        world.service<Input>().touchDown(finger, glm::vec2(view.camera().worldToScreen(view.placeOf(cell))));
        world.step();
    };
    // The zone begins at 0, so this finger rests beside the board and mustn't claim it.
    touch(1, {-1, 3});
    EXPECT_FALSE(game.touching());
    touch(0, {2, 3});
    EXPECT_TRUE(game.touching());
    // A good cell, but finger 0 still holds the board: the indicator has to stay where that one
    // is.
    touch(2, {5, 5});
    EXPECT_EQ(game.indicator().coordinate, IntVector2(2, 3)) << "one finger plays";
}
