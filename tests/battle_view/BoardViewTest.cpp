#include "game/battle/view/board/BoardView.h"
#include "engine/scene/World.h"
#include "engine/ui/Sprite.h"

#include <gtest/gtest.h>

TEST(BoardView, DecorationsStandOnTheirTilesNearerOnesInFront) {
    World world;
    InGameData run;
    auto field = std::make_shared<BattleField>();
    field->layout.activeZone = {0, 0, 7, 7, {}};
    field->layout.zoneData = {
        {.x = 1, .z = 5, .decoId = 3}, {.x = 2, .z = 0, .decoId = 3}, {.x = 3, .z = 0}, {.x = 4, .z = 0, .decoId = 9}};
    field->decorations.resize(2);
    field->decorations[1].decoration_id = 3;
    field->decorations[1].width = 20;
    field->decorations[1].height = 30;
    DiceController board(run, field->layout.activeZone, {});
    auto& input = world.root().addChild("Input").add<InputController>();
    auto& view = world.root().addChild("Board").add<BoardView>();
    view.build(field, board, input, {-1, -1});

    std::vector<Sprite*> props;
    view.object().forEachBelow([&](Object& object) {
        if (object.name == "Decoration") props.push_back(object.child(0).component<Sprite>());
    });
    ASSERT_EQ(props.size(), 2u) << "none without a number, none for an unknown one";
    EXPECT_GT(props[1]->depth(), props[0]->depth());
    EXPECT_EQ(props[0]->size(), glm::vec2(60, 90));
    EXPECT_FALSE(props[0]->object().activeSelf()) << "nobody has drawn it";
    auto behind = view.camera().worldToViewport(props[0]->object().worldPosition());
    auto tile = view.camera().worldToViewport(view.placeOf({1, 5}));
    EXPECT_NEAR(behind.x, tile.x, 0.01f);
    EXPECT_NEAR(behind.y, tile.y, 0.05f);
}
