/*
 * Builds small object trees and checks when hooks run, when removed things are freed, how poses
 * pass from parent to child, and how long services live. Probe writes its hooks into one string
 * that the tests share, and taken() reads and empties it, so an expectation shows just the hooks
 * since the last reading.
 */
#include "engine/scene/World.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {
// Outlives the worlds, so a test that reads it first calls taken() to drop what an earlier one
// left.
std::string calls;

struct Probe : Component {
    explicit Probe(std::string name) : name(std::move(name)) {}
    std::string name;
    void onCreated() override { calls += name + "+ "; }
    void onEnabled() override { calls += name + "on "; }
    void onDisabled() override { calls += name + "off "; }
    void onStart() override { calls += name + "start "; }
    void onDestroyed() override { calls += name + "- "; }
    void onFrame() override { calls += name + "frame "; }
    void frames(bool on) { callEachFrame(on); }
};

std::string taken() {
    return std::exchange(calls, {});
}
} // namespace

TEST(Scene, HooksFollowActivity) {
    World world;
    taken();
    Object& parent = world.root().addChild("parent");
    parent.setActive(false);
    Object& child = parent.addChild("child");
    auto& probe = child.add<Probe>("a");
    // Under an inactive parent the component is created but not enabled; that waits for setActive
    // below.
    EXPECT_EQ(taken(), "a+ ");
    parent.setActive(true);
    EXPECT_EQ(taken(), "aon ");
    probe.frames(true);
    world.step();
    world.step();
    // Start is put off to the first step, comes before the first frame call, and isn't repeated in
    // the second step.
    EXPECT_EQ(taken(), "astart aframe aframe ");
    probe.frames(false);
    // Enabling it again brings neither a second start nor the frame calls that were switched off.
    probe.setEnabled(false);
    probe.setEnabled(true);
    world.step();
    EXPECT_EQ(taken(), "aoff aon ");

    Ref<Probe> ref = &probe;
    Ref<Object> object = &child;
    parent.destroy();
    EXPECT_EQ(taken(), "aoff a- ");
    // Both references are empty directly after destroy(), without a step in between.
    EXPECT_FALSE(ref || object);
    EXPECT_EQ(world.root().find("parent"), nullptr);
}

TEST(Scene, WhatIsRemovedMayTakeOthersAlong) {
    struct Owner : Component { // of something that stands elsewhere
        explicit Owner(Object& owned) : owned(&owned) {}
        // Runs while owner is being removed, so a further destroy() arrives in the middle of the
        // world's own clearing up.
        ~Owner() override { owned->destroy(); }
        Ref<Object> owned;
    };
    World world;
    auto held = std::make_shared<int>();
    struct Holder : Component {
        explicit Holder(std::shared_ptr<int> held) : held(std::move(held)) {}
        std::shared_ptr<int> held;
    };
    Object& owned = world.root().addChild("owned");
    owned.add<Holder>(held);
    Object& owner = world.root().addChild("owner");
    owner.add<Owner>(owned);
    owner.destroy();
    world.step();
    // Holder's copy made the count 2. Back at 1, it shows that the single step also freed what was
    // destroyed during the removal.
    EXPECT_EQ(held.use_count(), 1);
}

TEST(Scene, ATemplateLivesOnceItIsBuilt) {
    World world;
    taken();
    Object& root = world.root().addChild("popup");
    root.setBuilding(true);
    root.add<Probe>("a");
    root.addChild("button").add<Probe>("b");
    EXPECT_EQ(taken(), "");
    root.setBuilding(false);
    // Ending the building creates the whole tree first, parent before child, and enables it only
    // then, so onEnabled finds its neighbours created.
    EXPECT_EQ(taken(), "a+ b+ aon bon ");
    taken();
}

TEST(Scene, PosesFollowTheParentAndSurviveANewOne) {
    World world;
    Object& a = world.root().addChild("a");
    Object& b = a.addChild("b");
    a.setPosition({10, 0, 0});
    a.setScale(2);
    a.setRotation(glm::angleAxis(std::numbers::pi_v<float> / 2, glm::vec3(0, 0, 1)));
    b.setPosition({1, 0, 0});
    auto near = [](glm::vec3 x, glm::vec3 y) { return glm::distance(x, y) < 1e-4f; };
    // The point (1, 0, 0) is doubled to (2, 0, 0), turned by 90 degrees to (0, 2, 0) and moved by
    // (10, 0, 0), which gives (10, 2, 0).
    EXPECT_TRUE(near(b.worldPosition(), {10, 2, 0}));
    EXPECT_TRUE(near(a.toLocal({10, 2, 0}), {1, 0, 0}));
    b.setParent(world.root(), Object::Keep::WorldPose);
    EXPECT_TRUE(near(b.position(), {10, 2, 0}));
    // Without Keep::WorldPose the local position (10, 0, 0) stays as it is and is now read in the
    // space of b.
    a.setParent(b);
    b.setPosition({0, 0, 0});
    EXPECT_TRUE(near(a.worldPosition(), b.toWorld({10, 0, 0})));
    EXPECT_EQ(world.root().find("b/a"), &a);
}

TEST(Scene, ServicesAreMadeOnceAndDieInReverse) {
    static std::string order;
    order.clear();
    struct First {
        ~First() { order += "1"; }
    };
    struct Second {
        // Asks for another service while this one is being made. First is complete before Second,
        // so the reverse order of destruction keeps this reference valid.
        First& first = World::current().service<First>();
        ~Second() { order += "2"; }
    };
    {
        World world;
        EXPECT_EQ(&world.service<Second>(), &world.service<Second>());
        EXPECT_EQ(&world.service<Second>().first, &world.service<First>());
    }
    EXPECT_EQ(order, "21");
}
