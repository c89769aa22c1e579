// The game on a desktop: opens a window, or draws into memory and saves pictures.
#include "app/LocalPlay.h"
#include "engine/assets/AssetLoader.h"
#include "engine/base/Heap.h"
#include "engine/base/Log.h"
#include "engine/data/Sources.h"
#include "engine/device/System.h"
#include "engine/device/Window.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundDevice.h"
#include "engine/template/Templates.h"
#include "engine/text/Fonts.h"
#include "engine/text/SystemFonts.h"
#include "engine/text/TextStore.h"
#include "game/core/DebugHelper.h"
#include "game/core/WholeFile.h"
#include "game/features/lobby/MainMenuLayer.h"
#include "game/features/tutorial/TutorialStory.h"
#include "game/heroes/HeroChanges.h"
#include "game/launch/Launch.h"
#include "game/net/LocalizationHelper.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/TapDisplayController.h"
#include "game/ui/UIRoot.h"
#include "game/ui/widgets/UI_DebugConsole.h"

#include <fmt/core.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <thread>

namespace fs = std::filesystem;

namespace {
struct Options {
    bool offscreen = false;
    double seconds = 0; // 0: until the player closes the window
    fs::path shots;
    double shotEvery = 1;
    std::string show; // a template instead of the game
    fs::path texts;   // its language: a folder of content/texts
    int width = 540, height = 960;
    fs::path data;             // where the player's files are
    std::string player;        // "rich": another one, who owns everything
    LocalPlay::Destination to; // where to begin
    bool aids = false;
    std::chrono::seconds later{0}; // that the game's time is ahead of the device's
};

std::chrono::seconds readSpan(const char* text) { // "90s", "30m", "3h", "2d"
    char unit = 's';
    long count = 0;
    std::sscanf(text, "%ld%c", &count, &unit);
    return std::chrono::seconds(count * (unit == 'd' ? 86400 : unit == 'h' ? 3600 : unit == 'm' ? 60 : 1));
}

Options readOptions(int count, char** words) {
    Options options;
    for (int i = 1; i < count; ++i) {
        std::string_view word = words[i];
        auto next = [&] {
            if (++i >= count) throw std::runtime_error(fmt::format("{} needs a value", word));
            return words[i];
        };
        if (word == "--offscreen")
            options.offscreen = true;
        else if (word == "--seconds")
            options.seconds = std::atof(next());
        else if (word == "--shots")
            options.shots = next();
        else if (word == "--every")
            options.shotEvery = std::atof(next());
        else if (word == "--show")
            options.show = next();
        else if (word == "--texts")
            options.texts = next();
        else if (word == "--size")
            std::sscanf(next(), "%dx%d", &options.width, &options.height);
        else if (word == "--stage")
            options.to.stage = std::atoi(next());
        else if (word == "--data")
            options.data = next();
        else if (word == "--player")
            options.player = next();
        else if (word == "--map")
            options.to.stage = std::atoi(next()), options.to.onMap = true;
        else if (word == "--at")
            options.to.screen = next();
        else if (word == "--phase")
            options.to.phase = next();
        else if (word == "--lesson")
            options.to.lesson = next();
        else if (word == "--aids")
            options.aids = true;
        else if (word == "--later")
            options.later = readSpan(next());
        else
            throw std::runtime_error(fmt::format(
                "unknown option {}\n"
                "--offscreen --seconds N --shots DIR [--every N] [--show TEMPLATE [--texts DIR]] [--stage N] [--map N] "
                "[--data DIR] [--size WxH] [--later 3h] [--player rich] [--at SCREEN] [--phase 4.4] [--lesson 5.3] "
                "[--aids]",
                word));
    }
    return options;
}

fs::path playerFolder() {
    if (auto* folder = std::getenv("XDG_DATA_HOME"); folder && *folder) return fs::path(folder) / "dice-heroes";
    auto* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / ".local/share/dice-heroes";
}

// What developers look at while they play
void showAids(World& world) {
    auto& aids = world.service<Templates>().create("DeveloperAids", UIRoot::GetInstance().object());
    UI_DebugConsole::regDebugConsole(aids.componentBelow<UI_DebugConsole>());
    world.service<DebugHelper>().logged.add(
        [](const std::string& line) { UI_DebugConsole::updateConsoleWithString(line); });
}

Routine tellDamage() {
    co_await GeneralPopupController::Tell("[[popup_files_damaged]]");
    System::GetInstance().quit();
}

int run(const Options& options) {
    World world;
    Window window(world, {"Dice Heroes", options.width, options.height, options.offscreen, 0.75f});
    Renderer renderer(world);
    std::optional<SoundDevice> sound;
    if (!options.offscreen) sound.emplace(world);
    addSystemFonts(world.service<Fonts>());
    fs::path content = fs::read_symlink("/proc/self/exe").parent_path() / "content";
    auto assets = Bundle::open(content / "builtin.bundle");
    if (!assets) throw std::runtime_error("the game's assets are missing");
    installAssets(world, *assets);
    bool changed = true;
    if (!options.offscreen) { // else only the pictures that are saved are drawn
        world.at(World::Stage::Draw).add([&] { changed = renderer.drawChanges(window.exposed()); });
        world.clock.followDevice();
    }

    auto& backdrop = world.root().addChild("Backdrop").add<Camera>(); // wipes the screen before anybody draws
    backdrop.depth = -1000;
    backdrop.layers = 0;
    backdrop.background = Colour{0.1f, 0.09f, 0.2f, 1};
    UIRoot::GetInstance();
    std::optional<LocalPlay> play;
    if (!options.show.empty()) { // with what the game would download first
        for (auto& file : fs::directory_iterator(content / "bundles"))
            if (auto bundle = Bundle::open(file)) installAssets(world, *bundle);
        if (fs::path texts = options.texts; !texts.empty()) // the game downloads them
            LocalizationHelper::updateLocalizationByDataDict(
                {{texts.filename(), LocalizationHelper::readSources(texts)}});
        world.service<Templates>().create(options.show, UIRoot::GetInstance().scene());
    } else {
        world.service<TextStore>().setLanguage(languageOfMachine()); // until the player's own is known
        try {
            fs::path data = options.data.empty() ? playerFolder() : options.data;
            play.emplace(world, content, data / options.player, options.later, options.player == "rich");
        } catch (const std::exception& error) {
            logError("the game can't start: {}", error.what());
        }
        TapDisplayController::GetInstance(); // from the first touch on
        bool straightOn = options.to.named() || options.offscreen;
        if (!straightOn && options.player.empty()) // whoever goes straight on has it behind him
            world.provide<Tutorial>(std::make_unique<TutorialStory>());
        if (play)
            startLaunch(world, enterTitle);
        else
            world.start(tellDamage());
        if (options.aids) showAids(world);
        if (play && straightOn) world.start(LocalPlay::walkOn(options.to));
    }

    if (!options.shots.empty()) fs::create_directories(options.shots);
    using Time = std::chrono::steady_clock;
    auto frame = std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(World::defaultFrame));
    auto last = Time::now();
    bool away = false; // minimised: the game's time stands still, its requests go on
    world.pauseChanged.add([&away](bool paused) { away = paused; });
    int shot = 0;
    while (window.handleEvents()) {
        // Only the picture of a template needs no real time: players look at a window, and the game waits for its
        // server. Off-screen each frame is of the same length, however long the machine takes, so that pictures show
        // the same moments everywhere.
        if (options.show.empty() || !options.offscreen) std::this_thread::sleep_until(last + frame);
        auto now = Time::now();
        double step = World::defaultFrame;
        if (!options.offscreen) step = std::min(std::chrono::duration<double>(now - last).count(), 0.25);
        last = now;
        world.step(away ? 0 : step);
        if (!options.shots.empty() && world.clock.unscaled() >= options.shotEvery * (shot + 1))
            world.service<Screen>().copy().save(options.shots / fmt::format("{:03}.png", ++shot));
        if (!options.offscreen && changed) window.present();
        if (options.seconds > 0 && world.clock.unscaled() >= options.seconds) break;
    }
    world.quitting();
    // What he has just changed is on its way to the server.
    for (auto end = Time::now() + std::chrono::seconds(2); HeroChanges::GetInstance().pending() && Time::now() < end;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        world.step(0);
    }
    return 0;
}
} // namespace

int main(int count, char** words) try {
    prepareHeap();
    Options options = readOptions(count, words);
    if (!options.offscreen && !Window::hasDisplay()) {
        fmt::print("There is no display here. Run it with --offscreen --seconds 10 --shots DIR to get pictures.\n");
        return 1;
    }
    return run(options);
} catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
}
