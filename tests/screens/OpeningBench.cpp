/*
 * Measures how much processor time the main thread spends in the worst frame while a screen opens,
 * and prints the screens that go over 16 ms. The benchmark builds one Visitor, a test fixture made
 * by hand, and has it open each listed screen twice in a row. Visitor's constructor brings up
 * window, renderer and lobby before anything is timed, and each measurement ends in the lobby
 * again, so that the next starts from the same place.
 */
#include "engine/base/Heap.h"
#include "engine/base/Log.h"
#include "game/hub/LobbySceneController.h"
#include "game/ui/DialogPopup.h"
#include "server/RichPlayer.h"
#include "tests/PlayerTest.h"

#include <benchmark/benchmark.h>

#include <ctime>

// What the main thread has to do in the longest frame while a screen opens, for somebody who owns everything. Each
// opens twice, since the first time also brings its pictures. LP_NUM_THREADS=1 keeps the driver's own threads out of
// it.
namespace {
struct Visitor : PlayerTest {
    std::optional<Window> canvas;
    std::optional<Renderer> drawing;

    Visitor() {
        change(makeRich);
        restart();
        canvas.emplace(world, Window::Options{"bench", 36, 64, true});
        drawing.emplace(world);
        addSystemFonts(world.service<Fonts>());
        takeDownloads(boost::json::parse(*readWholeFile(PACKED_CONTENT "/manifest.json")).at("asset").as_array());
        // Drawing and presenting belong to the world's step, so their share on this thread counts
        // in the measured frame.
        world.at(World::Stage::Draw).add([this] {
            drawing->draw();
            canvas->present();
        });
        LobbySceneController::GetInstance().push("LobbyLayer");
        world.run(3);
        world.clock.followDevice(); // nobody waits for workers
    }
    // Abstract in the test library; without a body Visitor could not be created outside a test.
    void TestBody() override {}

    // This clock stands still while the thread sleeps or waits. 2 s and 5,000,000 ns give 2005.
    static double busy() { // milliseconds of this thread
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
    }
    double longestFrame(const std::string& screen) {
        // Read before the push, so that the first frame includes the cost of the push itself.
        double longest = 0, before = busy();
        LobbySceneController::GetInstance().push(screen, screen == "StageLayer" ? Dict{{"theme_id", 1}} : Dict());
        for (int frame = 0; frame < 60; ++frame) {
            world.step();
            longest = std::max(longest, busy() - before);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            before = busy();
        }
        DialogPopup::CloseDialog();
        PopupZManager::CloseAllPopups(false);
        LobbySceneController::GetInstance().open("LobbyLayer");
        world.run(1);
        return longest;
    }
};

void openings(benchmark::State& state) {
    prepareHeap();
    auto sink = setLogSink([](LogLevel, std::string_view) {});
    Visitor visitor;
    double worst = 0, slow = 0;
    for (auto _ : state)
        for (auto* screen : ScreenType::all())
            for (const char* time : {"first", "again"}) {
                double longest = visitor.longestFrame(std::string(screen->name));
                worst = std::max(worst, longest);
                if (longest <= 16) continue;
                ++slow;
                fmt::print("{:28} {} {:5.1f} ms\n", screen->name, time, longest);
            }
    state.counters["over 16 ms"] = slow;
    state.counters["worst"] = worst;
    setLogSink(sink);
}
BENCHMARK(openings)->Iterations(1)->Unit(benchmark::kMillisecond);
} // namespace
