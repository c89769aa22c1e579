// A popup of 200 nodes out of its pool against building it.
#include "engine/scene/World.h"
#include "engine/template/Pool.h"
#include "engine/template/Templates.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Sprite.h"

#include <benchmark/benchmark.h>

namespace {
// Writes the template as JSON. The root counts as a node, so 200 nodes are the root and 199
// children: 100 labels at odd numbers and 99 sprites at even ones.
std::string popup(int nodes) {
    std::string text = R"({"name": "Popup", "panel": {}, "children": [)";
    for (int i = 1; i < nodes; ++i)
        text +=
            R"({"name": "row", "at": [)" + std::to_string(i) + ", 0], " +
            (i % 2 ? R"("label": {"text": "Some words"}},)" : R"("sprite": {"sprite": "panel"}, "touchArea": {}},)");
    // The last child ends in a comma, which becomes the bracket that closes the list. At least two
    // nodes are needed, or the opening bracket would be overwritten.
    text.back() = ']';
    return text + "}";
}
struct Screen {
    World world;
    Screen(int nodes) { world.service<Templates>().add(popup(nodes), "popup.json"); }
};

void buildingAPopup(benchmark::State& state) {
    Screen screen(200);
    for (auto _ : state) {
        screen.world.service<Templates>().create("Popup", screen.world.root()).destroy();
        // A destroyed object lasts until the end of the frame, so the step puts its removal into
        // the measured time.
        screen.world.step();
    }
}
BENCHMARK(buildingAPopup);

void popupFromItsPool(benchmark::State& state) { // under a tenth of buildingAPopup
    Screen screen(200);
    Pool pool(screen.world.root().addChild("pool"));
    Object& layer = screen.world.root().addChild("layer");
    for (auto _ : state) {
        // The first round still has to build the popup; the later ones find it resting in the
        // pool.
        pool.despawn(*pool.spawn("Popup", &layer));
        screen.world.step();
    }
}
BENCHMARK(popupFromItsPool);
} // namespace
