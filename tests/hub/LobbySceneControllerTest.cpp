/*
 * Drives the lobby's hub with three small screens registered just for these tests, and covers
 * opening and going back, features locked behind stages, red dots fed by notices, and the search
 * for the next stage. Requests go to the hub by screen name with optional values, and the result
 * is read from LayerController once the world has run. Progress is faked by saving stages as
 * completed, and settings or notices are handed to InfoController.
 */
#include "game/hub/LobbySceneController.h"
#include "engine/template/Templates.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/MissionRoad.h"
#include "game/hub/NoticeDot.h"
#include "game/net/Notice.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

namespace {
// Three screens
template <int> struct TestScreen : LobbyScreen {
    // Each number given to the template makes a TestScreen of its own, with its own Info type.
    // Listing tab in FIELDS is what lets a caller set it by name, as in {"tab", 2}.
    struct Info : LayerInfo {
        int tab = 0;
        FIELDS(Info, NoFields, tab)
    };
    int tab = 0;
    void init(const LayerInfo& info) override { tab = valuesOf<Info>(info).tab; }
    FIELDS(TestScreen, LobbyScreen)
};
struct FirstScreen : TestScreen<1> {
    using FirstScreenInfo = Info;
};
struct LockedScreen : TestScreen<2> {
    using LockedScreenInfo = Info;
};
struct SecondScreen : TestScreen<3> {
    using SecondScreenInfo = Info;
};
COMPONENT(FirstScreen)
COMPONENT(LockedScreen)
COMPONENT(SecondScreen)
LOBBY_SCREEN(FirstScreen, {.whenBelow = WhenBelow::Refill})
LOBBY_SCREEN(LockedScreen, {.feature = "hero_merge"})
LOBBY_SCREEN(SecondScreen, {.backButton = false})

struct HubTest : PlayerTest {
    LobbySceneController& hub = LobbySceneController::GetInstance();
    // A screen is created from a template of its name, so each gets a minimal one. Doubled braces
    // are fmt's escape for single ones: the first becomes [{"name": "FirstScreen", "component":
    // "FirstScreen", "panel": {}}].
    HubTest() {
        for (auto name : {"FirstScreen", "LockedScreen", "SecondScreen"})
            world.service<Templates>().add(
                fmt::format(R"([{{"name": "{0}", "component": "{0}", "panel": {{}}}}])", name), "test");
    }
    // Runs a second first so that a change of screens can finish; some calls below are made only
    // for that wait. No layer at all gives an empty name.
    std::string shown() {
        world.run(1);
        auto* layer = LayerController::GetInstance().getCurrentLayer();
        return layer ? layer->object().name : "";
    }
    void complete(int stage) {
        UserDefaultZManager::GetInstance().Save(true, std::to_string(stage), FileType::MapCompletion);
    }
};
} // namespace

TEST_F(HubTest, OpensScreensByNameAndFindsBack) {
    hub.open("SecondScreen");
    EXPECT_EQ(shown(), "SecondScreen");
    hub.push("FirstScreen", {{"tab", 2}});
    EXPECT_EQ(shown(), "FirstScreen");
    EXPECT_EQ(LayerController::GetInstance().GetLayer<FirstScreen>()->tab, 2);
    hub.back();
    EXPECT_EQ(shown(), "SecondScreen");

    hub.open("FirstScreen");
    shown();
    hub.open("SecondScreen", {{"tab", 3}}); // comes up from below, and the other goes
    EXPECT_EQ(shown(), "SecondScreen");
    EXPECT_EQ(LayerController::GetInstance().GetLayer<SecondScreen>()->tab, 3);
    EXPECT_EQ(LayerController::GetInstance().layers.size(), 1u);

    hub.open("FirstScreen");
    shown();
    // Asking for the screen on top without values changes nothing. Asking with another tab must
    // bring that tab, yet the count stays at two layers.
    hub.open("FirstScreen");               // is there already,
    hub.open("FirstScreen", {{"tab", 1}}); // but not as it is wanted
    shown();
    EXPECT_EQ(LayerController::GetInstance().GetLayer<FirstScreen>()->tab, 1);
    EXPECT_EQ(LayerController::GetInstance().layers.size(), 2u);
    LayerController::GetInstance().ShowLayerOnTop(LayerController::GetInstance().GetLayer<SecondScreen>());
    shown();
    hub.open("FirstScreen");
    shown();
    // FirstScreen's Info has no field tabb, and no screen is registered as NoScreen. Both requests
    // must leave the current screen standing.
    hub.open("FirstScreen", {{"tabb", 1}}); // an error, and nothing happens
    hub.open("NoScreen");
    EXPECT_EQ(shown(), "FirstScreen");
}

TEST_F(HubTest, AFeatureOpensWithItsStage) {
    // The stage is read from the settings, so the test follows the data when the feature moves to
    // another stage.
    int stage = std::atoi(
        ObjectExtensions::ToText(LocalSettingData::current()->gameFeatureUnlockedDict.at("hero_merge")).c_str());
    LobbyBars bars;
    hub.enterLobby(bars);
    hub.open("LockedScreen");
    // A locked screen opens no layer; a text naming the map that unlocks it appears instead.
    EXPECT_EQ(shown(), "");
    EXPECT_NE(world.text("textDesc").find(hub.getMapNameToUnlockFeature("hero_merge")), std::string::npos);
    PopupZManager::CloseAllPopups(false);

    complete(stage);
    EXPECT_TRUE(hub.isFeatureUnlocked("hero_merge"));
    EXPECT_TRUE(hub.willPlayUnlockFeatureGFX("hero_merge"));
    // A name the settings don't know counts as unlocked.
    EXPECT_TRUE(hub.isFeatureUnlocked("no such feature"));
    bool opened = false;
    world.start(hub.playUnlockFeatureGFX("hero_merge", nullptr, [&] { opened = true; }));
    // Touches are blocked while the effect plays, and have to come back once it has ended and the
    // callback has run.
    EXPECT_FALSE(world.service<Input>().takesTouches());
    world.run(2);
    EXPECT_TRUE(opened);
    EXPECT_TRUE(world.service<Input>().takesTouches());

    hub.enterLobby(bars); // the next time it is known
    EXPECT_TRUE(hub.isFeatureUnlocked("hero_merge"));
    EXPECT_FALSE(hub.willPlayUnlockFeatureGFX("hero_merge"));
}

TEST_F(HubTest, RedDotsFollowTheNotices) {
    auto& dot = world.service<Templates>().create("NoticeDot", UIRoot::GetInstance().scene());
    dot.component<NoticeDot>()->counters = {"messageAvailable", "achieveAvailable"};
    auto tell = [&](Dict notice) {
        InfoController::GetInstance().setInstanceInfo(Notice(notice));
        world.step();
        return dot.active();
    };
    // A count under f does not light this dot, and 0 under m leaves it dark.
    EXPECT_FALSE(tell({{"m", 0}, {"f", 1}}));
    // Numbers may come as text, and a null beside them does no harm; text that is no number counts
    // as nothing.
    EXPECT_TRUE(tell({{"m", "1"}, {"w", nullptr}}));
    EXPECT_FALSE(tell({{"m", "many"}}));
}

TEST_F(HubTest, FindsTheNextStage) {
    // The list holds shared pointers, so each map is copied before its difficulty is set to 1.
    // Writing through them would change the settings they were taken from.
    auto settings = std::make_shared<LocalSettingData>(*LocalSettingData::current());
    std::vector<MapDataPtr> stages;
    for (auto& map : settings->mapList) {
        MapData stage = *map;
        stage.difficulty = 1;
        stages.push_back(std::make_shared<MapData>(stage));
    }
    settings->mapList = stages;
    InfoController::GetInstance().setInstanceInfo(settings);
    auto& first = settings->mapList.begin()[0];
    auto theme = settings->themeList.find(first->theme_id);
    auto next = MissionRoad::TryGetNextMap(theme->missionThemeType, first->theme_id, first->map_id);
    ASSERT_TRUE(next);
    EXPECT_EQ(next->theme_id, first->theme_id);
    EXPECT_GT(next->map_id, first->map_id);

    // Grows to the highest map_id of the theme while its stages are completed, so the search below
    // starts from the theme's end.
    int last = first->map_id; // of the theme; the next theme opens with it
    for (auto& map : settings->mapList)
        if (map->theme_id == first->theme_id && map->difficulty == 1) complete(last = std::max(last, map->map_id));
    next = MissionRoad::TryGetNextMap(MissionThemeType::Normal, first->theme_id, last);
    ASSERT_TRUE(next);
    EXPECT_EQ(settings->themeList.find(next->theme_id)->order, theme->order + 1);
    // The same stage leads nowhere when searched as Weekly.
    EXPECT_FALSE(MissionRoad::TryGetNextMap(MissionThemeType::Weekly, first->theme_id, last));
}
