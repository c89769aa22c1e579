#include "game/heroes/HeroTableViewController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

#include <benchmark/benchmark.h>

// Somebody who owns everything opens, sorts and filters his heroes: no frame above 25 ms, from the clock to the drawing
// commands. The window is tiny, so that the software driver has next to nothing to fill.
namespace {
struct Player : PlayerTest {
    Window tiny{world, {"heroes", 36, 64, true}};
    Renderer drawing{world};
    Player() {
        takeDownloads(boost::json::parse(*readWholeFile(PACKED_CONTENT "/manifest.json")).at("asset").as_array());
        addSystemFonts(world.service<Fonts>());
        world.at(World::Stage::Draw).add([this] { drawing.draw(); });
    }
    void TestBody() override {}
};
} // namespace

static std::vector<UserHeroPtr> manyHeroes() {
    std::vector<UserHeroPtr> heroes;
    while (heroes.size() < 500)
        for (auto& data : LocalSettingData::current()->heroDataList) {
            auto hero = UserHero::CreateDummyHero(data->hero_id, 1 + static_cast<int>(heroes.size()) % 5, 2);
            hero->userHeroId = static_cast<int>(heroes.size()) + 1;
            heroes.push_back(std::move(hero));
        }
    return heroes;
}
static HeroTableViewController& newList() {
    return PoolHelper::Spawn<HeroTableViewController>(PoolType::UI, "HeroList", &UIRoot::GetInstance().scene());
}

static void HeroListOpens(benchmark::State& state) {
    Player player;
    auto heroes = manyHeroes();
    auto open = [&]() -> Object* {
        auto& list = newList();
        list.show(heroes);
        player.world.step();
        return &list.object();
    };
    auto close = [&](Object* list) {
        PoolHelper::QuickDespawn(PoolType::UI, list);
        player.world.step();
    };
    close(open()); // the game has its pictures in memory from the launch on
    for (auto _ : state) {
        auto* list = open();
        state.PauseTiming();
        close(list);
        state.ResumeTiming();
    }
}
BENCHMARK(HeroListOpens)->Unit(benchmark::kMillisecond);

static void HeroList(benchmark::State& state) {
    Player player;
    auto& list = newList();
    auto heroes = manyHeroes();
    list.show(heroes);
    player.world.step();
    int elements = 0;
    for (auto _ : state) {
        if (state.range(0) == 0)
            list.show(heroes);
        else
            list.Filter({1 + elements++ % 15, static_cast<SortMode>(state.range(0))});
        player.world.step();
    }
}
BENCHMARK(HeroList)
    ->Arg(0)
    ->Arg(static_cast<int>(SortMode::HP))
    ->Arg(static_cast<int>(SortMode::HeroCount))
    ->Unit(benchmark::kMillisecond);
