// Eleven heroes come, all rare and with the best talents, so every effect plays. A frame, from the clock to the drawing
// commands, has to take under 12 ms on one core. The window is tiny, so that the software driver has next to nothing to
// fill; without drawing it tells what the reveal itself takes. A hero's first frame is slower: his picture is read.
#include "game/features/summon/GachaLayer.h"
#include "tests/PlayerTest.h"

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <ctime>
#include <numeric>

namespace {
struct Player : PlayerTest {
    void TestBody() override {}
};

double busy() { // milliseconds that this thread has worked; the driver fills its pictures on another one
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

GachaLayer::GachaLayerInfo elevenRareHeroes() {
    GachaLayer::GachaLayerInfo info;
    info.type = GachaLayer::GaChaType::Ten;
    auto tables = LocalSettingData::current();
    for (auto& banner : tables->summonPromoDataList)
        if (!info.summonPromo) info.summonPromo = banner;
    auto best = std::ranges::max_element(tables->heroTalentDataList, {}, [](auto& talent) { return talent->rate; });
    for (auto& data : tables->heroDataList) {
        if (data->rarity < 4 || info.summonedHeroList.size() == 11) continue;
        auto hero = UserHero::CreateDummyHero(data->hero_id, 1, 0);
        hero->talentDict[1].heroTalentData = *best;
        info.summonedHeroList.push_back(std::move(hero));
    }
    return info;
}

void reveal(benchmark::State& state) {
    Player player;
    player.takeDownloads(boost::json::parse(*readWholeFile(PACKED_CONTENT "/manifest.json")).at("asset").as_array());
    auto& world = player.world;
    Window window(world, {"reveal", 36, 64, true});
    Renderer renderer(world);
    addSystemFonts(world.service<Fonts>());
    if (state.range(0)) world.at(World::Stage::Draw).add([&] { renderer.draw(); });

    player.open("HeroSummonLayer");
    std::vector<double> frames;
    for (auto _ : state) {
        LayerController::GetInstance().addLayer("GachaLayer", elevenRareHeroes());
        bool everybody = false;
        for (int frame = 0; !everybody || PopupZManager::getLatestPopup(); ++frame) {
            if (frame % 80 == 79) { // two seconds for everybody
                if (PopupZManager::getLatestPopup())
                    world.press(Key::Back);
                else if (world.shows("GachaLayer/finger"))
                    world.tap("gachaButton");
            }
            double begin = busy();
            world.step();
            frames.push_back(busy() - begin);
            glFinish(); // else the driver would fall behind, and its copies count as ours
            everybody = world.shows("GachaLayer/gaChaChainButton");
        }
        LayerController::GetInstance().removeLayer();
        world.run(1);
    }
    std::ranges::sort(frames);
    state.counters["frame_ms"] = std::reduce(frames.begin(), frames.end()) / static_cast<double>(frames.size());
    state.counters["slow_ms"] = frames[frames.size() * 99 / 100]; // one of a hundred takes longer
    state.counters["slowest_ms"] = frames.back();
}
BENCHMARK(reveal)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(1);
} // namespace
