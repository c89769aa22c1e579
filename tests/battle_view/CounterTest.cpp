/*
 * Checks a counter made of single digit places, which init lays out empty and updateText fills
 * from the right.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/scene/World.h"
#include "game/battle/view/hud/DamageCounterNode.h"
#include "game/ui/PoolHelper.h"

#include <gtest/gtest.h>

TEST(DamageCounter, ShowsNumbersFromTheRight) {
    World world;
    installAssets(world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
    auto& counter = PoolHelper::Spawn<DamageCounterNode>(PoolType::UI, "DamageCounter", &world.root());
    // A hidden place reads as a blank, so the text also tells where the digits stand.
    auto text = [&] {
        std::string shown;
        for (auto* place : counter.object().componentsBelow<UI_CounterDigitNode>())
            shown += place->object().activeSelf() ? place->shown->text() : " ";
        return shown;
    };
    counter.init(6);
    counter.updateText(1234);
    EXPECT_EQ(text(), "  1234");
    world.run(1);
    counter.updateText(98);
    EXPECT_EQ(text(), "    98");
    // Eight digits for six places: the first six are shown, 7 and 8 are dropped.
    counter.updateText(12345678);
    EXPECT_EQ(text(), "123456");
    // Nothing of the old number may remain.
    counter.init(3);
    EXPECT_EQ(text(), "   ");
}
