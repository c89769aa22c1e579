/*
 * Times the work of a dice board: marking and clearing blocks, refilling and taking a snapshot. A
 * last benchmark counts how far chains run after a player's clearing. FullBoard supplies the first
 * three with a crowded 7 by 7 board from a fixed seed, and what merely prepares a round of
 * clearing or refilling runs while the timer is paused.
 */
#include "game/battle/board/DiceController.h"

#include <benchmark/benchmark.h>

namespace {
// A board without a free cell, some of it in blocks
struct FullBoard {
    InGameData run;
    std::unique_ptr<DiceController> board;

    FullBoard() {
        run.random = Random(3);
        fill(SavedBoard());
        // A first board has no like dice side by side, so 30 are replaced with a quota of 40 to
        // bring blocks in. Their ids are copied first, because removal changes the list being
        // read.
        std::vector<int> half;
        for (auto& dice : board->activeDices().first(30)) half.push_back(dice.id);
        board->removeDices(half);
        board->spawnDices(40);
    }
    void fill(const SavedBoard& saved) {
        board = std::make_unique<DiceController>(run, IntRect{0, 0, 7, 7, {}}, DiceController::DiceSettings{49, 6, 3});
        // A snapshot is resumed as it stands; an empty one asks for a new board.
        board->spawnInitialDices(saved, false, {-1, -1}, !saved.empty(), {});
    }
};

void findNumberAndClear(benchmark::State& state) {
    FullBoard full;
    auto saved = full.board->getCurrentGridInfoDict(false);
    for (auto _ : state) {
        state.PauseTiming();
        full.fill(saved);
        state.ResumeTiming();
        full.board->checkIfCreatedAnyBlocks();
        for (auto& block : full.board->getComboList()) benchmark::DoNotOptimize(full.board->removeDices(block));
    }
}
BENCHMARK(findNumberAndClear);

void refill(benchmark::State& state) {
    FullBoard full;
    std::vector<int> all;
    for (auto _ : state) {
        state.PauseTiming();
        all.clear();
        for (auto& dice : full.board->activeDices()) all.push_back(dice.id);
        full.board->removeDices(all);
        state.ResumeTiming();
        full.board->spawnDices(21);
    }
}
BENCHMARK(refill);

void snapshot(benchmark::State& state) {
    FullBoard full;
    for (auto _ : state) benchmark::DoNotOptimize(full.board->getCurrentGridInfoDict(false));
}
BENCHMARK(snapshot);

// How long chains run by the rules of refilling: a player clears so many of 24 dice at once, and what the refills bring
// clears by itself.
void chainReaction(benchmark::State& state) {
    InGameData run;
    run.random = Random(5);
    double turns = 0, chains = 0, cleared = 0;
    for (auto _ : state) {
        DiceController board(run, IntRect{0, 0, 7, 7, {{0, 0}, {6, 6}}}, {24, 0, 0});
        board.spawnInitialDices({}, false, {-1, -1}, false, {});
        std::vector<int> ids;
        for (auto& dice : board.activeDices().first(state.range(0))) ids.push_back(dice.id);
        board.removeDices(ids);
        int blocks = 1;
        // The player's clearing counts as the first block, hence 20 = 21 - 1. If that refill
        // brings two blocks, the next quota is 21 - 3 = 18.
        for (board.spawnDices(20); !board.getComboList().empty(); board.spawnDices(21 - blocks)) {
            ++chains;
            for (auto& block : board.getComboList()) {
                cleared += static_cast<double>(board.removeDices(block).size());
                ++blocks;
            }
        }
        ++turns;
    }
    // Averages for one turn; the dice that the player cleared himself aren't among them.
    state.counters["chains"] = chains / turns;
    state.counters["dice"] = cleared / turns;
}
BENCHMARK(chainReaction)->Arg(3)->Arg(8)->Arg(16)->Arg(23);
} // namespace
