#include "RandomPlayer.h"

#include "engine/base/Log.h"

#include <benchmark/benchmark.h>

// Whole battles with skills, traps and all, each with its board, state machine and damage
static void battles(benchmark::State& state) {
    auto sink = setLogSink([](LogLevel, std::string_view) {});
    SkillCatalog skills;
    std::int64_t played = 0;
    std::uint64_t seed = 0;
    for (auto _ : state) {
        RandomPlayer player(++seed, skills);
        player.checking = player.restarts = false;
        player.playMission();
        played += player.battles;
    }
    state.SetItemsProcessed(played);
    setLogSink(sink);
}
BENCHMARK(battles)->Unit(benchmark::kMicrosecond)->Iterations(500);
