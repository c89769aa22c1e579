/*
 * Sends work to other threads and checks how it comes back to the routines of a world. A routine
 * that awaits a job goes on in the main thread, with the result or with the exception of the job.
 * The last test ends a world while a job is still busy.
 */
#include "engine/scene/Jobs.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

TEST(Jobs, ResultsAndFailuresComeBackToTheMainThread) {
    World world;
    std::string heard;
    auto main = std::this_thread::get_id();
    auto ask = [&]() -> Routine {
        // The thread's id is captured by value, so the job needs nothing from the routine, which
        // may be gone before it.
        int sum = co_await onWorker([main] { return std::this_thread::get_id() == main ? -1 : 42; });
        EXPECT_EQ(std::this_thread::get_id(), main);
        heard += std::to_string(sum);
        co_await onWorker([] {});
        try {
            co_await onWorker([]() -> int { throw std::runtime_error("broken"); });
        } catch (const std::exception& error) {
            heard += error.what();
        }
    };
    auto asking = world.start(ask());
    // Starting runs the routine up to its first wait, so nothing has been heard yet.
    EXPECT_EQ(heard, "");
    world.run(0.2);
    EXPECT_EQ(heard, "42broken");
    EXPECT_FALSE(asking.running());
    world.start(ask()); // and nobody is left to hear of this one
}

TEST(Jobs, NoTimeIsSkippedWhileTheyWork) {
    World world;
    auto ask = []() -> Routine {
        for (int i = 0; i < 3; ++i) co_await onWorker([] {});
        co_await seconds(1);
    };
    auto asking = world.start(ask());
    EXPECT_TRUE(world.runUntil([&] { return !asking.running(); }, 60));
    // Only the wait of one second should count; the three jobs may add less than 0.2 together.
    EXPECT_LT(world.clock.unscaled(), 1.2);
}

TEST(Jobs, EndBeforeTheServicesThatTheyUse) {
    struct Used {
        std::atomic<bool>& gone;
        ~Used() { gone = true; }
    };
    std::atomic<bool> gone = false, begun = false, wasGone = false;
    {
        World world;
        world.service<Jobs>().add([&] {
            begun = true;
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            wasGone = gone.load();
        });
        // Used is provided after Jobs, so plain destruction in reverse order would take it away
        // first, under the running job.
        world.provide<Used>(std::make_unique<Used>(gone));
        while (!begun) std::this_thread::yield();
    } // the program ends in the middle of the work
    EXPECT_FALSE(wasGone);
}
