/*
 * Spawns objects from templates through a pool, gives them back and checks that the same ones
 * return in a fresh state, unless the language has changed in between. Scenes are tested here as
 * well: they load over several frames, and a newer load takes the place of one that is still
 * waiting. Time passes only when a test runs its world.
 */
#include "engine/template/Pool.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Label.h"

#include <gtest/gtest.h>

TEST(Pool, ObjectsAreUsedAgain) {
    World world;
    world.service<Templates>().add(R"({"name": "Coin", "children": [{"name": "a"}]})", "coin.json");
    Pool pool(world.root().addChild("pool"));
    Object& shop = world.root().addChild("shop");
    shop.setLayer(3);
    Object* coin = pool.spawn("Coin", &shop);
    ASSERT_NE(coin, nullptr);
    EXPECT_EQ(coin->child(0).layer, 3);
    // A changed scale shows whether the pool restores the template's state: the next spawn must
    // give this object back with a scale of 1.
    coin->setScale(5);
    pool.despawn(*coin);
    pool.despawn(*coin); // twice is harmless
    EXPECT_FALSE(coin->active());
    EXPECT_EQ(pool.resting("Coin"), 1u);
    EXPECT_EQ(pool.spawn("Coin"), coin);
    EXPECT_EQ(coin->scale().x, 1);
    EXPECT_EQ(pool.spawn("Nothing"), nullptr);
    // The only coin is in use again, so none is resting and all 45 have to be made, by a routine
    // that needs the world to run.
    world.start(pool.preload("Coin", 45));
    world.run(0.1);
    EXPECT_EQ(pool.resting("Coin"), 45u);
}

TEST(Scenes, ANewerLoadReplacesAnOlderOne) {
    World world;
    auto& scenes = world.service<Scenes>();
    for (auto* name : {"Title", "Lobby", "Battle", "Extra"})
        scenes.define(name, [](Object& scene) { scene.addChild("own"); });
    scenes.load("Title");
    world.run(0.2);
    EXPECT_EQ(scenes.current(), "Title");

    auto lobby = scenes.load("Lobby");
    // Loading stops at 0.9 and waits for permission, which keeps this load unfinished when the
    // next one arrives.
    lobby->allowActivation = false;
    world.run(1);
    EXPECT_FLOAT_EQ(lobby->progress, 0.9f);
    auto battle = scenes.load("Battle");
    world.run(1);
    EXPECT_TRUE(lobby->canceled && battle->done);
    EXPECT_EQ(scenes.current(), "Battle");
    EXPECT_EQ(world.root().find("Title"), nullptr);
    // With true the scene is added beside the current one, which stays and keeps its place as
    // current.
    scenes.load("Extra", true);
    world.run(0.2);
    EXPECT_EQ(scenes.current(), "Battle");
    EXPECT_NE(world.root().find("Extra/own"), nullptr);
}

TEST(Pool, AnotherLanguageMakesNewOnes) {
    World world;
    world.service<Templates>().add(R"({"name": "Sign", "label": {"text": "[[common_exit]]"}})", "sign.json");
    auto& texts = world.service<TextStore>();
    texts.set("en", "[[common_exit]]", "Exit");
    texts.set("de", "[[common_exit]]", "Ausgang");
    Pool pool(world.root().addChild("pool"));
    auto shown = [&] {
        Object* sign = pool.spawn("Sign");
        std::string text = sign->component<Label>()->text();
        // Giving the sign back matters: the second call then finds one at rest that was built with
        // the English text, and must not get it. The text was copied before.
        pool.despawn(*sign);
        return text;
    };
    EXPECT_EQ(shown(), "Exit");
    texts.setLanguage("de");
    EXPECT_EQ(shown(), "Ausgang");
}
