#include "engine/scene/Scenes.h"
#include "engine/ui/TouchArea.h"
#include "game/core/UserDefaultZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/ScreenLink.h"
#include "game/ui/PopupZManager.h"
#include "tests/PlayerTest.h"

namespace {
struct LobbyTest : PlayerTest {
    LobbySceneController& hub = LobbySceneController::GetInstance();
    std::string shown() {
        auto* layer = LayerController::GetInstance().getCurrentLayer();
        return layer ? layer->object().name : "";
    }
    void enter() {
        world.service<Scenes>().load("LobbyScene");
        EXPECT_TRUE(world.runUntil([&] { return !shown().empty(); }, 10));
        world.run(2);
    }
};
} // namespace

TEST_F(LobbyTest, ThePlayerComesHomeAndEveryButtonLeadsSomewhereAndBack) {
    enter();
    EXPECT_EQ(shown(), "LobbyLayer");
    shot("home");
    for (auto menu : {"friendBtn", "backpackBtn", "constellationBtn"}) {
        world.tap(menu);
        world.run(1);
        shot(menu);
        if (world.shows("okButton")) world.tap("okButton"); // it is locked
        world.run(1);
        world.tap("lobbyBtn");
        world.run(1);
    }
    EXPECT_TRUE(world.tap("optionBtn"));
    world.run(1);
    shot("settings");
    world.tap("tabs[0]");
    world.run(1);
    shot("account");
}

TEST_F(LobbyTest, EveryLinkFitsItsScreen) {
    enter();
    for (auto* link : world.root().componentsBelow<ScreenLink>()) {
        auto* screen = ScreenType::find(link->screen);
        if (!screen) { // not there yet, and grey
            EXPECT_FALSE(link->object().component<TouchArea>()->touchable()) << link->screen;
            continue;
        }
        std::string problem;
        screen->info(link->values, problem);
        EXPECT_EQ(problem, "") << link->object().name << " to " << link->screen;
    }
    for (auto& [screen, values] :
         {std::pair<const char*, Dict>(
              "MainMissionLayerV2", {{"missionThemeType", "Normal"}, {"themeId", 1}, {"mapID", 1}, {"gameEnd", false}}),
          {"HeroSummonLayer", {{"bannerTabIdx", 1}}},
          {"HeroSummonLayer", {{"tabIdx", 1}}}}) {
        std::string problem;
        if (auto* type = ScreenType::find(screen)) type->info(values, problem);
        EXPECT_EQ(problem, "") << screen;
    }
}

TEST_F(LobbyTest, TheBackKeyLeadsHomeAndThenAsksWhetherToQuit) {
    enter();
    hub.push("TipsLayer"); // with a back button
    world.run(1);
    world.press(Key::Back);
    world.run(1);
    EXPECT_EQ(shown(), "LobbyLayer");
    hub.open("MissionCompleteLayerV2"); // which has to be read
    world.run(1);
    world.press(Key::Back);
    world.run(1);
    EXPECT_EQ(shown(), "MissionCompleteLayerV2");
    hub.home();
    world.run(1);
    world.press(Key::Back);
    world.run(1);
    EXPECT_TRUE(world.shows("GeneralPopup/rightButton"));
}

TEST_F(LobbyTest, AFinishedStageOpensItsLocksBeforeThePlayersEyes) {
    for (auto* stage : {"1", "2", "3"}) UserDefaultZManager::GetInstance().Save(true, stage, FileType::MapCompletion);
    enter();
    EXPECT_EQ(shown(), "LobbyLayer");
    EXPECT_TRUE(world.runUntil([&] { return !world.shows("constellationLock"); }, 20));
    EXPECT_TRUE(
        world.runUntil([&] { return world.service<Input>().takesTouches() && !world.shows("heroMergerLock"); }));
    world.run(5);
    shot("unlocked");
    auto known = UserDefaultZManager::GetInstance().Load<std::string>("FeatureUnLock", FileType::UserDefault);
    EXPECT_NE(known.find("constellation"), std::string::npos);
    EXPECT_NE(known.find("hero_merge"), std::string::npos);
    enter(); // the next time nothing is left to celebrate
    EXPECT_FALSE(world.shows("constellationLock"));
}
