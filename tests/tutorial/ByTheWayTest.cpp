// What the tutorial has beside its road: nobody is led there yet
#include "engine/template/Templates.h"
#include "game/features/constellation/SelectConstellationLayer.h"
#include "game/features/constellation/UI_ConstellationStarNode.h"
#include "game/features/missions/LockedMissionLayer.h"
#include "game/features/tutorial/ChooseStartHeroController.h"
#include "game/features/tutorial/ChooseStartHeroLayer.h"
#include "game/features/tutorial/TourAside.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "tests/FingerPlayer.h"
#include "tests/PlayerTest.h"

namespace {
struct ByTheWayTest : PlayerTest {
    LobbySceneController& hub() { return LobbySceneController::GetInstance(); }
    LobbyTour& tour() { return UIRoot::GetInstance().scene().addChild("LobbyTour").add<LobbyTour>(); }
};
} // namespace

TEST_F(ByTheWayTest, ANewPlayerMeetsHisFirstHeroBeforeHeTellsWhoHeIs) {
    open("ChooseStartHeroLayer");
    EXPECT_EQ(world.text("ChooseStartHeroLayer/nameLabel"), "Pip");
    EXPECT_FALSE(world.shows("heroLoader"));
    world.find<ChooseStartHeroLayer>()->showArrow();
    world.run(1);
    EXPECT_TRUE(world.shows("Guide/pointer"));
    world.tap("heroFireNodeContainer");
    world.run(1);
    EXPECT_FALSE(world.shows("Guide/pointer"));
    EXPECT_TRUE(world.shows("heroLoader") && world.shows("elementIcon") && world.shows("zoneCursor"));
    shot("first_hero");
    world.tap("okButton");
    EXPECT_TRUE(world.runUntil([&] { return world.shows("CreateUserLayer"); }, 5));
    EXPECT_EQ(Tuto_Data::current()->selectedNewbieHeroId, 1);
}

TEST_F(ByTheWayTest, TheFirstHeroesAreLeafedThrough) {
    auto& strip = world.service<Templates>().create("ChooseStartHero", UIRoot::GetInstance().scene());
    strip.component<ChooseStartHeroController>()->init();
    auto shows = [&](int page, bool left, bool right) {
        world.run(2);
        shot(fmt::format("first_heroes_{}", page));
        EXPECT_EQ(strip.componentBelow<UI_PageControl>()->CurrentPage(), page);
        EXPECT_EQ(world.shows("leftArrow"), left);
        EXPECT_EQ(world.shows("rightArrow"), right);
    };
    EXPECT_EQ(world.text("UI_StartHeroNode/nameLabel"), "Pip");
    EXPECT_EQ(world.text("UI_StartHeroNode/criChanceLabel"), "6%");
    shows(3, true, false);
    world.tap("leftArrow");
    world.tap("leftArrow"); // it is turning already
    shows(2, true, true);
    world.drag("ChooseStartHero/scrollView", {300, 0});
    shows(1, true, true);
    world.tap("leftArrow");
    shows(0, false, true);
}

TEST_F(ByTheWayTest, AFingerLeadsToTheFirstStar) {
    change([](Account& account) { account.wins[3] = 1; }); // which opens the sky
    restart();
    hub().push("SelectConstellationLayer");
    world.run(4);
    auto& tour = this->tour();
    tour.start(tour.findStar());
    world.run(1);
    EXPECT_TRUE(world.shows("Guide/pointer")); // how to turn the sky
    auto& sky = *world.find<SelectConstellationLayer>();
    sky.inputController().SnapTo(sky.stars().front()->starData()->starId);
    FingerPlayer player(world);
    player.before = [this](auto& deed) { shot("star_" + deed.substr(deed.rfind('/') + 1)); };
    EXPECT_TRUE(player.playUntil([] { return Extraction::lesson() == Extraction::Lesson::Together; })) << player.doing;
    tour.start(tour.leaveSky());
    EXPECT_TRUE(player.playUntil([&] { return hub().isOpen("LobbyLayer"); })) << player.doing;
}

TEST_F(ByTheWayTest, TheIslandsHaveAFingerToo) {
    auto& tour = this->tour();
    auto points = [&] {
        world.run(2);
        return world.shows("Guide/pointer");
    };
    hub().open("LobbyLayer");
    world.run(2);
    hub().push("MainMissionLayer", {{"displayThemeID", 1}});
    world.run(4);
    tour.start(TourAside::chooseFirstStage(tour, 2));
    EXPECT_FALSE(points());
    tour.start(TourAside::chooseFirstStage(tour, 1), "step");
    EXPECT_TRUE(points());
    shot("island_stage");
    EXPECT_EQ(UserDefaultZManager::GetInstance().Load<std::string>("tuto_stage_progress", FileType::UserDefault),
              "7.4");
    tour.stopRoutine("step");
    world.run(1);

    tour.start(TourAside::hintAtStage());
    EXPECT_TRUE(points());
    world.tap("UI_MapNode");
    EXPECT_FALSE(points());

    LocalSettingData settings = *LocalSettingData::current();
    settings.lockedMissionHoroscopeDict = {{"10", static_cast<int>(User::current()->horoscrope.type)}};
    InfoController::GetInstance().setInstanceInfo(std::move(settings));
    for (auto& map : LocalSettingData::current()->mapList) // which opens the locked lands
        UserDefaultZManager::GetInstance().Save(true, std::to_string(map->map_id), FileType::MapCompletion);
    tour.start(TourAside::backToMissions());
    ASSERT_TRUE(world.runUntil([&] { return hub().isOpen("MainMissionLayerV2"); }, 10));
    hub().open("LockedMissionLayer");
    world.run(3);
    answerPopups();
    tour.start(TourAside::chooseOwnLand(tour));
    EXPECT_TRUE(points());
    shot("island_own");
}

TEST_F(ByTheWayTest, FromAStarAWayLeadsBackToAllOfThem) {
    change([](Account& account) { account.wins[3] = 1; });
    restart();
    hub().open("LobbyLayer");
    world.run(2);
    for (auto* screen : {"ConstellationLayer", "SelectConstellationLayer"}) {
        hub().push(screen);
        world.run(4);
    }
    tour().start(TourAside::backToConstellations());
    EXPECT_TRUE(world.runUntil([&] { return hub().isOpen("ConstellationLayer"); }, 5));
}
