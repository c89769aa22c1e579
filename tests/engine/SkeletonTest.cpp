/*
 * Reads a small figure from JSON, plays it in a World and checks bone positions, the order of what
 * a TrackEntry reports, and the refusal of damaged sources. The fixture gives the component its
 * skeleton in SetUp, and world.run then moves the animation on.
 */
#include "engine/anim/SkeletonAnimation.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

namespace {
// Places are relative to the parent: the hand stands at (0, 100) + (50, 0) = (50, 100) until
// attack00 turns the arm.
constexpr auto figure = R"({"width": 100, "height": 200,
    "bones": [{"name": "root"}, {"name": "arm", "parent": "root", "at": [0, 100]}, {"name": "hand", "parent": "arm", "at": [50, 0]}],
    "slots": [{"name": "hand", "bone": "hand", "sprite": "hand", "size": [10, 10]}],
    "animations": {"idle00": {"duration": 1},
                   "attack00": {"duration": 0.5, "bones": {"arm": {"turn": [[0, 0], [0.5, 90]]}}, "events": [[0.2, "hit"]]}}})";

struct SkeletonTest : testing::Test {
    World world;
    std::shared_ptr<const SkeletonData> data = SkeletonData::read("fox", figure);
    SkeletonAnimation& fox = world.root().addChild("fox").add<SkeletonAnimation>();
    void SetUp() override { fox.setSkeleton(data); }
};
} // namespace

TEST_F(SkeletonTest, BonesFollowTheirParentsAndMirrorWithTheFigure) {
    EXPECT_EQ(fox.animationName(), "idle00");
    EXPECT_EQ(fox.bonePosition("hand"), glm::vec3(50, 100, 0));
    fox.setAnimation("attack00", false);
    // Runs past the end at 0.5, where the last pose holds: the arm's 90 degrees turn (50, 0) into
    // (0, 50), so the hand is at (0, 150).
    world.run(0.6);
    EXPECT_NEAR(fox.bonePosition("hand").x, 0, 1e-3);
    EXPECT_NEAR(fox.bonePosition("hand").y, 150, 1e-3);
    fox.object().setScale({-1, 1, 1});
    fox.setAnimation("idle00", true);
    EXPECT_EQ(fox.bonePosition("hand"), glm::vec3(-50, 100, 0));
    // An unknown bone answers with the position of the root.
    EXPECT_EQ(fox.bonePosition("nothing"), fox.bonePosition("root"));
}

TEST_F(SkeletonTest, EntriesTellEventsLoopsAndInterruption) {
    std::string heard;
    auto listen = [&](const std::shared_ptr<TrackEntry>& entry) {
        entry->events.add([&](const std::string& name) { heard += name + " "; });
        entry->completed.add([&](int loops) { heard += std::to_string(loops) + " "; });
        entry->interrupted.add([&] { heard += "cut "; });
    };
    listen(fox.setAnimation("attack00", true));
    // Two loops of 0.5 end at 0.5 and 1.0 with hits at 0.2 and 0.7; 1.1 stops short of the third
    // hit at 1.2.
    world.run(1.1);
    EXPECT_EQ(heard, "hit 1 hit 2 ");
    fox.setAnimation("idle00", true);
    EXPECT_EQ(heard, "hit 1 hit 2 cut ");

    heard.clear();
    listen(fox.setAnimation("attack00", false));
    fox.queueAnimation("idle00", true, 0.2f);
    world.run(0.6, 0.6); // one long frame loses nothing
    EXPECT_EQ(heard, "hit 1 ");
    world.run(0.2);
    EXPECT_EQ(fox.animationName(), "idle00");
    // An animation that follows from the queue doesn't cut off the finished one, so no "cut" is
    // heard.
    EXPECT_EQ(heard, "hit 1 ");
    EXPECT_EQ(fox.setAnimation("dance", true), nullptr);
}

TEST(SkeletonData, DamagedSourcesGiveNone) {
    // In turn: broken JSON, no bones, an empty bone list, an unknown parent, a slot on an unknown
    // bone, and an animation of no length.
    for (auto* text :
         {"{", "{}", R"({"bones": [], "slots": []})", R"({"bones": [{"name": "a", "parent": "b"}], "slots": []})",
          R"({"bones": [{"name": "a"}], "slots": [{"name": "s", "bone": "x"}]})",
          R"({"bones": [{"name": "a"}], "slots": [], "animations": {"idle00": {"duration": 0}}})"})
        EXPECT_EQ(SkeletonData::read("x", text), nullptr) << text;
}
