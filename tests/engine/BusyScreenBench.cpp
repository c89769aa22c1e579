// A busy screen, headless: 1,500 widgets in ten panels, 100 tweens, 200 waiting routines. A frame has to update it and
// lay it out in under 1 ms, and an untouched one costs next to nothing.
#include "engine/anim/Tween.h"
#include "engine/assets/Atlases.h"
#include "engine/scene/World.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"

#include <benchmark/benchmark.h>

namespace {
// The constructor builds the whole screen and runs one frame, so the first layout is over before a
// benchmark starts to measure. Each of the 10 panels has 30 rows of 5 widgets, which makes 1,500,
// and 600 of these are labels.
struct BusyScreen {
    static constexpr int panels = 10, rows = 30;
    World world;
    std::vector<Panel*> all;
    std::vector<Label*> labels;

    BusyScreen() {
        world.service<Fonts>().add("text", {"/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf"});
        auto atlas = std::make_shared<Atlas>("ui", Texture::white());
        atlas->sprites["icon"] = {{{0, 0}, {1, 1}}, {}, {1, 1}};
        world.service<Atlases>().add(atlas);
        for (int p = 0; p < panels; ++p) {
            Panel& panel = world.root().addChild("panel").add<Panel>();
            all.push_back(&panel);
            for (int r = 0; r < rows; ++r) { // of five widgets each
                Object& row = panel.object().addChild("row");
                row.setPosition({p * 10, r * 20, 0});
                row.add<Sprite>().setSprite("icon");
                for (int i = 0; i < 2; ++i) row.addChild("icon").add<Sprite>().setSprite("icon");
                for (int i = 0; i < 2; ++i) {
                    auto& label = row.addChild("label").add<Label>();
                    label.setText("Level " + std::to_string(r));
                    labels.push_back(&label);
                }
            }
        }
        // The lambda captures nothing, so the routines do not depend on it after the constructor
        // has returned. A billion seconds keep them waiting through the whole benchmark.
        auto wait = []() -> Routine { co_await seconds(1e9); };
        for (int i = 0; i < 200; ++i) world.start(wait());
        frame();
    }
    void frame() {
        world.step();
        // There is no renderer in this world, so the geometry of each panel is asked for by hand;
        // otherwise the cost of the layout could be missed.
        for (auto* panel : all) panel->geometry();
    }
};

void untouchedScreen(benchmark::State& state) {
    BusyScreen screen;
    for (auto _ : state) screen.frame();
}
BENCHMARK(untouchedScreen)->Unit(benchmark::kMicrosecond);

void busyScreen(benchmark::State& state) {
    BusyScreen screen;
    for (int i = 0; i < 100; ++i) {
        // Tween 37 moves row 3 of panel 7. The hundred tweens thus take rows 0 to 9 of each panel,
        // and the rows' widgets move along as their children or on the row itself.
        auto& row = screen.all[i % BusyScreen::panels]->object().child(i / BusyScreen::panels);
        moveBy(row, {50, 0, 0}, 1).loops(-1, Loop::BackAndForth);
    }
    int count = 0;
    for (auto _ : state) {
        // One label changes in each frame, in turn through all 600. The rising count gives it a
        // text that it did not have before.
        screen.labels[count % screen.labels.size()]->setText(std::to_string(count));
        ++count;
        screen.frame();
    }
}
BENCHMARK(busyScreen)->Unit(benchmark::kMicrosecond);
} // namespace
