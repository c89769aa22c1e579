/*
 * Plays tweens on one box in a World and reads its position after stretches of game time. The
 * fixture shares the world, the box and the world's Tweens service, so a test starts a motion,
 * lets run or step pass the frames, and compares what they did to the box.
 */
#include "engine/anim/Tween.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

namespace {
struct TweenTest : testing::Test {
    World world;
    Object& box = world.root().addChild("box");
    Tweens& tweens = world.service<Tweens>();
    float x() const { return box.position().x; }
};
} // namespace

TEST_F(TweenTest, MovesOverGameTimeAndTellsWhenItEnded) {
    int ended = 0;
    auto wait = [](Object& box, int& ended) -> Routine {
        co_await moveTo(box, {100, 0, 0}, 1).delay(0.5f);
        ++ended;
    };
    world.start(wait(box, ended));
    world.run(1);
    // The delay takes the first 0.5 s, so half of the one-second way is done: 50 of 100. The
    // margin of 3 is 0.03 s of motion.
    EXPECT_NEAR(x(), 50, 3);
    EXPECT_EQ(ended, 0);
    world.run(0.6);
    EXPECT_FLOAT_EQ(x(), 100);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(tweens.count(), 0u);
    auto count = [](int& steps) -> Routine { co_await Tween(1, [] {}, [&steps](float) { ++steps; }); };
    int steps = 0;
    auto counting = world.start(count(steps));
    world.run(0.1);
    counting.stop();
    // The exchange also sets the count back to 0, so the next check sees just the steps made after
    // the stop.
    EXPECT_GT(std::exchange(steps, 0), 0);
    world.run(0.1);
    EXPECT_EQ(steps, 0) << "it ends with whoever waits for it";
    moveTo(box, {0, 0, 0}, 0);
    EXPECT_FLOAT_EQ(x(), 100) << "a tween without length lands in the next frame";
    world.step();
    EXPECT_FLOAT_EQ(x(), 0);
}

TEST_F(TweenTest, SequencesPlayTheirChildrenInTurnAndInEveryLoop) {
    std::string calls;
    auto both = sequence()
                    .append(moveTo(box, {10, 0, 0}, 0.2f))
                    .append([&] { calls += "a"; })
                    .append(moveTo(box, {0, 0, 0}, 0.2f))
                    .join(scaleTo(box, 2, 0.1f))
                    .append([&] { calls += "b"; })
                    .loops(2)
                    .onEnd([&] { calls += "end"; });
    world.run(0.2);
    EXPECT_NEAR(x(), 10, 1.3);
    world.run(0.15);
    // The scaling is joined to the second move: it begins at about 0.2 s, ends at 0.3 s, and 0.35
    // s have passed.
    EXPECT_FLOAT_EQ(box.scale().x, 2);
    world.run(0.6);
    EXPECT_EQ(calls, "ababend");
    EXPECT_FLOAT_EQ(x(), 0);
    EXPECT_FALSE(both.running());

    sequence().append(moveTo(box, {10, 0, 0}, 1)).append(moveTo(box, {30, 0, 0}, 1)).loops(-1);
    world.run(2.5);
    // A loop lasts 2 s, so this is 0.5 s into the second one: halfway from 0 to 10. Had the loop
    // begun where the last one ended, at 30, x would be 20.
    EXPECT_NEAR(x(), 5, 1) << "each loop begins where the first did";
}

TEST_F(TweenTest, GroupsAreStoppedAndCompletedByIdOrTarget) {
    int ended = 0;
    moveTo(box, {10, 0, 0}, 1).id("intro").onEnd([&] { ++ended; });
    auto endless = moveTo(box, {0, 5, 0}, 1).loops(-1, Loop::BackAndForth);
    EXPECT_TRUE(tweens.running(&box));
    EXPECT_EQ(tweens.stop("other"), 0);
    // An endless tween has no end to jump to, so it runs on, and the stop by target below finds
    // just this one.
    tweens.completeAll();
    EXPECT_FLOAT_EQ(x(), 10);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(endless.running());
    EXPECT_EQ(tweens.stop(&box), 1);
    world.run(0.1);
    EXPECT_EQ(ended, 1);
    auto orphan = moveTo(box, {1, 1, 1}, 1);
    box.destroy();
    world.run(0.1);
    EXPECT_FALSE(orphan.running());
}
