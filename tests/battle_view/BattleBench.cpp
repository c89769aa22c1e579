// Five heroes against five enemies at full effects. A frame, from the rules to the drawing commands, has to take under
// 12 ms on one core. The window is tiny, so that the software driver has next to nothing to fill; without drawing it
// tells what the battle itself takes.
#include "engine/device/Window.h"
#include "engine/draw/Renderer.h"
#include "engine/text/SystemFonts.h"
#include "tests/battle_view/WatchedBattle.h"

#include <benchmark/benchmark.h>

namespace {
void battleFrame(benchmark::State& state) {
    TestMission mission;
    mission.battle({1000000, 1000000, 1000000, 1000000, 1000000});
    mission.end();
    watch(mission);
    auto& world = mission.world;
    Window window(world, {"battle", 36, 64, true});
    Renderer renderer(world);
    addSystemFonts(world.service<Fonts>());
    mission.startBattle();
    auto& view = *mission.game->object().component<BattleView>();
    auto effects = [&] {
        for (auto& hero : mission.run->inGameHeroList)
            view.characters().unitOf(*hero).playActiveSkillEffectFX(Effect::EffectType::AtkChange, true);
        for (auto& enemy : mission.run->inGameEnemyList) {
            auto& unit = view.characters().unitOf(*enemy);
            unit.playStateInFx(State::Angry);
            unit.playGFX("GFX0100", {0, 0});
        }
    };
    if (state.range(0)) world.at(World::Stage::Draw).add([&] { renderer.draw(); });
    int frame = 0;
    for (auto _ : state) {
        if (frame++ % 40 == 0) effects();
        world.step();
    }
}
BENCHMARK(battleFrame)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
} // namespace
