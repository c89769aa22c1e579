#include "game/heroes/HeroTableViewController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

#include <benchmark/benchmark.h>

// Somebody who owns everything opens, sorts and filters his heroes: no frame above 25 ms.
namespace {
struct Player : PlayerTest {
    void TestBody() override {}
};
} // namespace

static void HeroList(benchmark::State& state) {
    Player player;
    auto& list = *PoolHelper::Spawn<HeroTableViewController>(PoolType::UI, "HeroList", &UIRoot::GetInstance().scene());
    auto& known = LocalSettingData::current()->heroDataList;
    std::vector<UserHeroPtr> heroes;
    while (heroes.size() < 500)
        for (auto& data : known) {
            auto hero = UserHero::CreateDummyHero(data->hero_id, 1 + static_cast<int>(heroes.size()) % 5, 2);
            hero->userHeroId = static_cast<int>(heroes.size()) + 1;
            heroes.push_back(std::move(hero));
        }
    list.show(heroes);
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
