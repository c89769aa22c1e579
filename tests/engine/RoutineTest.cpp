/*
 * Starts coroutines on a component and lets the world run, to pin down when they go on, end or are
 * stopped. An actor writes down what its routines do in a story and counts those still alive with
 * locks. Most checks compare the story with the expected order of events and then look for locks
 * left behind. Nothing moves between the runs and steps of the world, so times in the tests are
 * exact up to a frame.
 */
#include "engine/base/Log.h"
#include "engine/scene/Awaited.h"

#include <gtest/gtest.h>

namespace {
struct Actor : Component {
    std::string story;
    int locks = 0;

    // Lives in the frame of a coroutine, so its destructor runs when the body ends and also when a
    // waiting routine is destroyed. A count of 0 thus means that no frame was left over.
    struct Lock {
        Actor& actor;
        explicit Lock(Actor& actor) : actor(actor) { ++actor.locks; }
        ~Lock() { --actor.locks; }
    };
    // The text is taken by value and kept in the coroutine; a reference could point to a string
    // that is gone after the first wait.
    Routine tell(std::string text, double pause) {
        Lock lock(*this);
        story += text;
        co_await seconds(pause);
        story += '.';
    }
    Routine wait(RoutineHandle other) {
        Lock lock(*this);
        co_await other;
        story += "after";
    }
    Routine fail() {
        // Waiting a frame first lets the failure happen while somebody is already waiting for it.
        co_await nextFrame();
        throw std::runtime_error("broken");
    }
    Returning<std::string> answer(bool breaks) {
        Lock lock(*this);
        co_await seconds(0.1);
        // The exception passes through this routine without being caught here and arrives in
        // ask().
        if (breaks) co_await fail();
        co_return "yes";
    }
    Routine ask(bool breaks) {
        Lock lock(*this);
        try {
            story += co_await answer(breaks);
        } catch (const std::exception& error) {
            story += error.what();
        }
    }
};

struct RoutineTest : testing::Test {
    World world;
    Actor& actor = world.root().addChild("Actor").add<Actor>();
};
} // namespace

TEST_F(RoutineTest, RunsAtOnceUpToItsFirstWaitAndSleepsInGameTime) {
    // Never started, so its body must not run: neither its text nor its lock may show up.
    Routine unplayed = actor.tell("never", 0);
    auto handle = actor.start(actor.tell("a", 1));
    EXPECT_EQ(actor.story, "a");
    // At half speed a second of game time takes two: after 1.9 only 0.95 have passed, after 2.1 it
    // is 1.05.
    world.clock.scale = 0.5;
    world.run(1.9);
    EXPECT_TRUE(handle.running());
    world.run(0.2);
    EXPECT_EQ(actor.story, "a.");
    EXPECT_FALSE(handle.running());
    EXPECT_EQ(actor.locks, 0);
}

TEST_F(RoutineTest, InlineRoutinesArePartOfTheirCaller) {
    // The actor comes as a parameter and not as a capture, because captures live in the lambda and
    // not in the coroutine.
    auto both = [](Actor& actor) -> Routine {
        co_await actor.tell("a", 0.1);
        co_await actor.tell("b", 0.1);
    };
    auto handle = actor.start(both(actor));
    // At 0.15 the first part is over and the second has written its letter but not yet its dot.
    world.run(0.15);
    EXPECT_EQ(actor.story, "a.b");
    handle.stop();
    EXPECT_EQ(actor.locks, 0) << "stopping the outer routine ends the inner one";
    world.run(1);
    EXPECT_EQ(actor.story, "a.b");
}

TEST_F(RoutineTest, AnAnswerComesToWhoeverAwaitsIt) {
    for (bool breaks : {false, true}) actor.start(actor.ask(breaks));
    actor.start(actor.ask(false)).stop();
    // Two askers remain, each with a lock of its own and one in the answer that it awaits.
    EXPECT_EQ(actor.locks, 4) << "who is stopped leaves no lock, nor does whom he has asked";
    world.run(0.3);
    EXPECT_EQ(actor.story, "yesbroken");
    EXPECT_EQ(actor.locks, 0);

    Awaited started(actor.answer(false)); // belongs to the world
    auto reads = [](Actor& actor, Awaited<std::string> started) -> Routine { actor.story += co_await started; };
    auto gone = actor.start(reads(actor, started));
    actor.start(reads(actor, started));
    // One of two readers is stopped, but the answer goes on for the other, so the story gains a
    // single yes.
    gone.stop();
    world.run(0.3);
    EXPECT_EQ(actor.story, "yesbrokenyes");
    EXPECT_EQ(started.value(), "yes");
}

TEST_F(RoutineTest, WaitersGoOnAfterAnEndOrFailureAndEndWithAStop) {
    auto finished = actor.start(actor.tell("a", 0.1));
    actor.start(actor.wait(finished));
    world.run(0.2);
    EXPECT_EQ(actor.story, "a.after");

    actor.story.clear();
    // Nobody catches this failure, so it is logged; the sink keeps the message out of the test's
    // output until the old one is put back.
    auto before = setLogSink([](LogLevel, std::string_view) {});
    actor.start(actor.wait(actor.start(actor.fail())));
    world.run(0.1);
    EXPECT_EQ(actor.story, "after");
    setLogSink(before);

    actor.story.clear();
    auto stopped = actor.start(actor.tell("a", 0.1));
    auto waiter = actor.start(actor.wait(stopped));
    // A stop ends those who wait as well, unlike an end or a failure, so the word after is never
    // written.
    stopped.stop();
    EXPECT_FALSE(waiter.running());
    actor.start(actor.wait(stopped)); // also when it was stopped earlier
    world.run(1);
    EXPECT_EQ(actor.story, "a");
    EXPECT_EQ(actor.locks, 0);
}

TEST_F(RoutineTest, StoppingFromInsideFinishesTheStepAndSparesWhatStartsAfterwards) {
    auto stopAll = [](Actor& actor) -> Routine {
        Actor::Lock lock(actor);
        co_await nextFrame();
        // The calling routine is stopped too, but runs on to its next wait. What it starts after
        // this call is spared, while the old one never gets its dot.
        actor.stopRoutines();
        actor.story += "still";
        actor.start(actor.tell("new", 0.1));
        co_await nextFrame();
        actor.story += "never";
    };
    actor.start(stopAll(actor));
    actor.start(actor.tell("old", 1));
    world.run(2);
    EXPECT_EQ(actor.story, "oldstillnew.");
    EXPECT_EQ(actor.locks, 0);
}

TEST_F(RoutineTest, EndsWithItsObject) {
    auto leave = [](Actor& actor) -> Routine {
        Actor::Lock lock(actor);
        co_await nextFrame();
        actor.object().destroy();
        actor.story += "here"; // the object lasts until the end of the frame
        co_await nextFrame();
        actor.story += "gone";
    };
    Ref<Actor> ref = &actor;
    actor.start(actor.tell("a", 1));
    actor.object().setActive(false);
    // Switching the object off ended the routine at once, and switching it on again does not bring
    // it back.
    EXPECT_EQ(actor.locks, 0);
    actor.object().setActive(true);
    actor.start(leave(actor));
    world.step();
    EXPECT_FALSE(ref);
    // The actor is gone by now. A routine that went on would write into freed memory.
    world.run(1);
}

TEST_F(RoutineTest, ConditionsTimersAndSkippedTime) {
    bool open = false;
    auto pass = [](Actor& actor, bool& open, double interval) -> Routine {
        // The condition is looked at once per interval, or in each frame if that is 0. Opened
        // after 1.5 seconds, the quick one sees it in the next frame and the slow one at about 2.
        co_await until([&open] { return open; }, interval);
        actor.story += interval > 0 ? "slow" : "quick";
    };
    actor.start(pass(actor, open, 1));
    actor.start(pass(actor, open, 0));
    world.run(1.5);
    open = true;
    world.step();
    EXPECT_EQ(actor.story, "quick");
    EXPECT_TRUE(world.runUntil([&] { return actor.story == "quickslow"; }, 5));
    EXPECT_NEAR(world.clock.game(), 2, 0.1);
    // A condition that never holds ends the run when its time is up, with false.
    EXPECT_FALSE(world.runUntil([] { return false; }, 3));
}

TEST(Routine, ADelayedCallHasATag) {
    World world;
    world.clock.scale = 0; // it goes by real time
    int calls = 0;
    for (auto* tag : {"hint", "other"}) world.start(after(1, [&] { ++calls; }), tag);
    EXPECT_TRUE(world.runsRoutine("hint"));
    // Of the two calls under way only the one with this tag is stopped, so a single call is
    // counted in the end.
    world.stopRoutine("hint");
    EXPECT_FALSE(world.runsRoutine("hint"));
    world.run(1.1);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(world.runsRoutine("other"));
}
