/*
 * Measures one frame of a sky with a hundred stars: it turns the view, steps the world and asks
 * the drawables for their geometry. Setting up the player, the view and the stars happens before
 * the timed loop.
 */
#include "game/features/constellation/SkyView.h"
#include "game/features/constellation/UI_ConstellationStarNode.h"
#include "tests/PlayerTest.h"

#include <benchmark/benchmark.h>

namespace {
struct Player : PlayerTest {
    void TestBody() override {}
};

// A frame of a full sky, with all that the screen is drawn from
void hundredStars(benchmark::State& state) {
    Player player;
    auto* view = SkyView::open(1);
    // A fixed seed, so that runs can be compared.
    Random chance(1);
    for (int i = 0; i < 100; ++i) {
        auto star = std::make_shared<StarData>();
        star->rate = 1 + i % 3;
        SkyPlace place(chance.below(360) - 180, chance.below(120) - 60);
        view->put("UI_ConstellationStarNode", place)->component<UI_ConstellationStarNode>()->init(star);
    }
    float turn = 0;
    for (auto _ : state) {
        // Turning by 0.5 in each pass keeps the view from standing still.
        view->look(turnTowards({turn += 0.5f, 0}));
        player.world.step();
        for (auto* drawable : player.world.service<Drawables>().all)
            benchmark::DoNotOptimize(drawable->geometry().vertices.size());
    }
}
BENCHMARK(hundredStars)->Unit(benchmark::kMicrosecond);
} // namespace
