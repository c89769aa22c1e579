// The cost of waiting: what a frame pays for routines that wake in it and for those that sleep.
#include "engine/scene/World.h"

#include <benchmark/benchmark.h>

namespace {
// The barest coroutine that a caller can resume by hand, as the yardstick for Routine. Both
// suspends are suspend_always, so nothing runs before the first resume, and the struct has no
// destructor that would free the frame.
struct Bare {
    struct promise_type {
        Bare get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() {}
    };
    std::coroutine_handle<promise_type> handle;
};
Bare bareLoop(long& steps) {
    for (;;) {
        ++steps;
        co_await std::suspend_always();
    }
}
Routine frameLoop(long& steps) {
    for (;;) {
        ++steps;
        co_await nextFrame();
    }
}
constexpr int routines = 1000;

void bareResume(benchmark::State& state) {
    long steps = 0;
    std::vector<Bare> all;
    for (int i = 0; i < routines; ++i) all.push_back(bareLoop(steps));
    for (auto _ : state)
        for (auto& bare : all) bare.handle.resume();
    // These loops have no end, so their frames would leak unless they are destroyed here by hand.
    for (auto& bare : all) bare.handle.destroy();
    // Counts single resumes, 1000 for one pass of the state loop, so the rate compares directly
    // with routineStep.
    state.SetItemsProcessed(steps);
}
BENCHMARK(bareResume);

void routineStep(benchmark::State& state) { // at most 5 times bareResume
    World world;
    long steps = 0;
    for (int i = 0; i < routines; ++i) world.start(frameLoop(steps));
    for (auto _ : state) world.step();
    state.SetItemsProcessed(steps);
}
BENCHMARK(routineStep);

void sleepingRoutines(benchmark::State& state) { // the same for any number
    World world;
    // The lambda captures nothing, so the sleeping coroutines don't depend on the closure object.
    auto sleep = []() -> Routine { co_await seconds(1e9); };
    for (int i = 0; i < state.range(0); ++i) world.start(sleep());
    // Arg(0) times the step of a world without sleepers, the base that Arg(10000) has to match.
    for (auto _ : state) world.step();
}
BENCHMARK(sleepingRoutines)->Arg(0)->Arg(10000);
} // namespace
