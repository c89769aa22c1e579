/*
 * Plays the map of islands: from afar the player sees the lands, from near the stages of one land,
 * and the tests move between the two by taps, swipes and the back key. Progress is prepared in two
 * ways: finish writes completed stages to the player's local files, while change alters the
 * server's account and is followed by restart. After that, open puts the mission screen over the
 * lobby and keeps a pointer to it, through which the tests ask which land is selected and whether
 * the view is near.
 */
#include "engine/ui/DropDown.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/missions/MainMissionLayer.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/ThemeAccess.h"
#include "game/model/User.h"
#include "server/RichPlayer.h"
#include "tests/PlayerTest.h"

namespace {
struct Islands : PlayerTest {
    // Set again by each open, and null if another kind of layer is on top. After a restart it must
    // not be used until open has been called.
    MainMissionLayer* islands = nullptr;

    // Marks each stage as completed and explored in the local files. The tests call it before the
    // screen is opened, or leave the screen and open it again afterwards.
    void finish(std::vector<int> stages) {
        auto& files = UserDefaultZManager::GetInstance();
        for (int id : stages) {
            files.Save(true, std::to_string(id), FileType::MapCompletion);
            files.Save(100, std::to_string(id), FileType::MapExploration);
        }
    }
    void open(const Dict& values = {}) {
        auto& hub = LobbySceneController::GetInstance();
        // The lobby is opened just when there is no layer yet, so a second call pushes the islands
        // onto what is already there.
        if (!LayerController::GetInstance().getCurrentLayer()) hub.open("LobbyLayer");
        world.run(2);
        hub.push("MainMissionLayer", values);
        world.run(2);
        islands = dynamic_cast<MainMissionLayer*>(LayerController::GetInstance().getCurrentLayer());
    }
};
} // namespace

TEST_F(Islands, ThePlayerFliesNearSwipesOnAndFindsTheScreenAsHeLeftIt) {
    finish({1, 2, 3});
    open();
    ASSERT_TRUE(islands);
    shot("islands-far");
    EXPECT_FALSE(islands->isNear());
    // Remembered to check at the end that the way back restores the far view where it was.
    glm::vec3 place = islands->islandOf(1)->object().position();
    world.tap("MainMissionLayer/UI_ThemeNode");
    world.run(2);
    ASSERT_TRUE(islands->isNear());
    EXPECT_EQ(world.text("MainMissionLayer/themeNameLabel"), localised("[[theme_1_name]]"));
    EXPECT_EQ(islands->mapScrollView->componentsBelow<UI_MapNode>().size(), 3u);
    shot("islands-near");

    auto swipe = [&](float way) {
        auto& input = world.service<Input>();
        auto& screen = world.service<Screen>();
        // The way is given in interface units and turned into screen pixels, half on each side of
        // the middle. With 2 units to a pixel, -700 gives a half of -175: the finger starts 175
        // pixels right of the middle and ends 175 left of it.
        glm::vec2 middle(screen.width / 2, screen.height * 3 / 4), half(way / 2 / unitsPerPixel(screen), 0);
        glm::vec2 from = middle - half, to = middle + half;
        input.touchDown(1, from);
        // Eleven moves with a step after each let the game see a drag in progress and not a jump.
        for (int i = 0; i <= 10; ++i) {
            input.touchMove(1, glm::mix(from, to, static_cast<float>(i) / 10.0f));
            world.step();
        }
        input.touchUp(1, to);
        world.run(2);
    };
    swipe(-200); // too short
    EXPECT_EQ(islands->selectedTheme()->theme()->theme_id, 1);
    swipe(-700);
    EXPECT_EQ(islands->selectedTheme()->theme()->theme_id, 2);
    EXPECT_EQ(islands->mapScrollView->componentsBelow<UI_MapNode>().size(), Themes::stages(2).size());
    shot("islands-next");

    world.tap("MainMissionLayer/UI_MapNode"); // its helpers, and back
    world.run(2);
    ASSERT_TRUE(world.shows("MissionDetailPopup"));
    world.press(Key::Back);
    world.run(2);
    // Another screen covers the islands and goes again. The same pointer is used afterwards, so
    // the layer has to live on beneath it.
    LobbySceneController::GetInstance().push("TeamEditLayer");
    world.run(2);
    LobbySceneController::GetInstance().back();
    ASSERT_TRUE(world.runUntil([&] { return world.shows("MainMissionLayer/UI_MapNode"); }, 5));
    // Asked as soon as the stages show, before any more time passes, so that even a short flash of
    // the far view would be noticed.
    EXPECT_FALSE(world.shows("MainMissionLayer/nextSprite")) << "the land is drawn for near at once";
    world.run(2);
    ASSERT_TRUE(islands->isNear());
    EXPECT_EQ(islands->selectedTheme()->theme()->theme_id, 2);
    EXPECT_EQ(islands->mapScrollView->componentsBelow<UI_MapNode>().size(), Themes::stages(2).size());

    // From near, the first Back leads to the far view of the same screen and not out of it.
    world.press(Key::Back);
    world.run(2);
    EXPECT_FALSE(islands->isNear());
    EXPECT_LT(glm::distance(islands->islandOf(1)->object().position(), place), 1);
}

TEST_F(Islands, AfterALandsLastStageTheNextOneOpens) {
    finish({1, 2, 3});
    // Stage 2 is not the last of land 1, so the view stays there although its three stages are
    // finished. Coming from stage 3, the last, it moves on to land 2.
    open({{"displayThemeID", 1}, {"mapID", 2}, {"gameEnd", true}});
    EXPECT_EQ(islands->selectedTheme()->theme()->theme_id, 1);
    // Leaves the first mission screen, so that the second open starts from the lobby with its new
    // values.
    LobbySceneController::GetInstance().home();
    world.run(2);
    open({{"displayThemeID", 1}, {"mapID", 3}, {"gameEnd", true}});
    EXPECT_TRUE(islands->isNear());
    EXPECT_EQ(islands->selectedTheme()->theme()->theme_id, 2);
}

TEST_F(Islands, AClosedLandSaysWhyFromNearToo) {
    open();
    world.tap("MainMissionLayer/UI_ThemeNode");
    world.run(2);
    EXPECT_FALSE(world.shows("selectMapBodyPanel/reasonPlate"));
    // Nothing is finished here, so the second land is closed, and the reason names the first land
    // as the one to finish.
    world.tap("scrollRightBtn");
    world.run(2);
    EXPECT_EQ(world.text("selectMapBodyPanel/reasonLabel"), "Finish The old king's pond to open this.");
    // From near the panel gives the reason, and the land's own plate must not repeat it.
    EXPECT_FALSE(world.shows("UI_ThemeNode/reasonPlate"));
    shot("islands-closed");
}

TEST_F(Islands, SpecialLandsOpenWithTheirFeature) {
    open();
    world.tap("missionThemeButton");
    world.run(1);
    EXPECT_TRUE(world.shows("GeneralPopup"));
    // The popup only explains: the ordinary islands are still there until the feature is open.
    EXPECT_TRUE(islands->islandOf(1));
    answerPopups();
    finish({1, 2});
    // The screen is left and opened again to take up the stages finished meanwhile.
    LobbySceneController::GetInstance().home();
    world.run(2);
    open();
    world.run(5); // the lock opens before his eyes
    answerPopups();
    world.tap("missionThemeButton");
    world.run(1);
    // The special lands take the place of the ordinary ones, so land 1 must be gone.
    EXPECT_TRUE(islands->islandOf(3) && islands->islandOf(5) && !islands->islandOf(1));
    shot("islands-special");
}

TEST_F(Islands, EnergyIsSoldOnTheSpotAtTodaysPrice) {
    change([](Account& account) {
        account.energy = 0;
        account.credit = 50;
    });
    restart();
    open();
    world.tap("MainMissionLayer/UI_ThemeNode");
    world.run(2);
    world.tap("MainMissionLayer/UI_MapNode");
    world.run(2);
    ASSERT_TRUE(world.shows("GeneralPopup"));
    world.tap("GeneralPopup/rightButton");
    world.run(2);
    // One purchase at a price of 10 takes the credit from 50 to 40, and the energy is then at
    // least full.
    EXPECT_EQ(User::current()->credit, 40);
    EXPECT_GE(User::current()->energy, User::current()->max_energy);
    EXPECT_TRUE(islands->isNear());
}

TEST_F(Islands, AKeyOpensALockedLandForItsTime) {
    change([](Account& account) { account.items[500002] = 2; });
    restart();
    // Finishes each stage in the tables, so that the land stays closed for want of the key alone.
    for (auto& map : LocalSettingData::current()->mapList) finish({map->map_id});
    open();
    auto& hub = LobbySceneController::GetInstance();
    hub.open("LockedMissionLayer");
    world.run(3);
    answerPopups();
    // LockedMissionLayer is shown by the same class as the ordinary islands, so the same questions
    // can be asked of it.
    auto* screen = dynamic_cast<MainMissionLayer*>(LayerController::GetInstance().getCurrentLayer());
    ASSERT_TRUE(screen && screen->islandOf(10));
    shot("islands-locked");
    EXPECT_FALSE(screen->islandOf(10)->access().isOpen());
    world.tap("LockedMissionLayer/UI_ThemeNode");
    world.run(1);
    world.tap("GeneralPopup/rightButton");
    world.run(4);
    EXPECT_TRUE(screen->isNear());
    EXPECT_TRUE(screen->islandOf(10)->access().isOpen());
    // One of the two keys is spent.
    EXPECT_EQ(Price::owned().items[500002], 1);
    agree();

    world.tap("LockedMissionLayer/UI_MapNode"); // and on to a battle there
    world.run(2);
    world.tap("confirmBtn_allowContinue");
    world.run(2);
    EXPECT_TRUE(hub.isOpen("FriendDetailLayer"));

    hub.open("LockedMissionLayer", {{"displayThemeType", "Special_Locked"}, {"displayThemeID", 10}});
    world.run(3);
    screen = dynamic_cast<MainMissionLayer*>(LayerController::GetInstance().getCurrentLayer());
    ASSERT_TRUE(screen && screen->isNear());
    hub.push("TeamEditLayer");
    world.run(2);
    // A day passes while the land is covered by another screen, so its time runs out unseen.
    // Coming back must notice this and show the far view.
    later(std::chrono::days(1));
    hub.back();
    world.run(2);
    EXPECT_FALSE(screen->isNear()) << "it has closed meanwhile";
}

TEST_F(Islands, AFullHouseIsLeftWithANewPlaceOrNotAtAll) {
    change([](Account& account) {
        // The limit is set to the number of heroes already owned, which leaves no free place.
        account.hero_limit = static_cast<int>(account.heroes.size());
        account.credit = 50;
    });
    restart();
    open();
    ASSERT_TRUE(world.shows("HeroLimitPopup"));
    for (auto* answer : {"GeneralPopup/leftButton", "GeneralPopup/rightButton"}) { // too dear, then yes
        world.tap("HeroLimitPopup/leftButton");
        world.run(2);
        EXPECT_FALSE(world.shows("HeroLimitPopup"));
        world.tap(answer);
        world.run(2);
        // Refusing the price brings the limit popup back, and paying makes it go. The string_view
        // makes this compare the texts and not the addresses of two literals.
        EXPECT_EQ(world.shows("HeroLimitPopup"), answer == std::string_view("GeneralPopup/leftButton"));
    }
    answerPopups();
    // Just the accepted offer is paid: 50 less 20 leaves 30.
    EXPECT_EQ(User::current()->credit, 30);
}

TEST_F(Islands, TheStagesOfALandStandOnAScreenOfTheirOwnThatLeadsBackToTheIslands) {
    open();
    auto& hub = LobbySceneController::GetInstance();
    auto current = [] { return LayerController::GetInstance().getCurrentLayer()->object().name; };
    // The first round has the islands beneath the stages. The second goes home first, so Back has
    // to lead to islands that were not there before.
    for (bool fromIslands : {true, false}) {
        if (!fromIslands) hub.home();
        world.run(2);
        hub.push("SelectMapLayer", {{"selectedTheme", 1}});
        world.run(2);
        ASSERT_EQ(current(), "SelectMapLayer");
        shot("islands-select");
        auto* screen = LayerController::GetInstance().getCurrentLayer();
        EXPECT_EQ(screen->object().componentsBelow<UI_MapNode>().size(), 3u);
        screen->object().componentBelow<DropDown>()->choose(1); // there are no hard ones yet
        EXPECT_TRUE(screen->object().componentsBelow<UI_MapNode>().empty());
        world.press(Key::Back);
        world.run(3);
        EXPECT_EQ(current(), "MainMissionLayer");
    }
}

TEST_F(Islands, WhicheverRequestFailsThePlayerFindsAWay) {
    everyMishap([this] {
        // The body runs again for each mishap, so the pointer of the run before is dropped and the
        // player's files are removed to start alike.
        islands = nullptr;
        world.serviceOrNone<KeyValueFiles>()->removePlayerFiles();
        open({{"gameEnd", true}});
        world.run(4);
        answerPopups();
        world.run(4);
        // A failed request must not leave a layer halfway through its opening or closing.
        EXPECT_TRUE(LayerController::GetInstance().isAllLayerStaticOrHidden());
    });
}
