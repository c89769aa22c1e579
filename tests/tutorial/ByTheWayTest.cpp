// What the tutorial has beside its road: nobody is led there yet
#include "engine/template/Templates.h"
#include "game/features/constellation/SelectConstellationLayer.h"
#include "game/features/constellation/UI_ConstellationStarNode.h"
#include "game/features/tutorial/ChooseStartHeroController.h"
#include "game/features/tutorial/LobbyTour.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Tuto_Data.h"
#include "tests/FingerPlayer.h"
#include "tests/PlayerTest.h"

namespace {
struct ByTheWayTest : PlayerTest {};
} // namespace

TEST_F(ByTheWayTest, ANewPlayerMeetsHisFirstHeroBeforeHeTellsWhoHeIs) {
    open("ChooseStartHeroLayer");
    EXPECT_EQ(world.text("ChooseStartHeroLayer/nameLabel"), "Pip");
    EXPECT_FALSE(world.shows("heroLoader"));
    world.tap("heroFireNodeContainer");
    world.run(1);
    EXPECT_TRUE(world.shows("heroLoader") && world.shows("elementIcon") && world.shows("zoneCursor"));
    shot("first_hero");
    world.tap("okButton");
    EXPECT_TRUE(world.runUntil([&] { return world.shows("CreateUserLayer"); }, 5));
    EXPECT_EQ(InfoController::GetInstance().getInstanceInfo<Tuto_Data>()->selectedNewbieHeroId, 1);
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
    shows(0, false, true);
    EXPECT_EQ(world.text("UI_StartHeroNode/nameLabel"), "Pip");
    EXPECT_EQ(world.text("UI_StartHeroNode/criChanceLabel"), "6%");
    world.tap("rightArrow");
    world.tap("rightArrow"); // it is turning already
    shows(1, true, true);
    world.drag("ChooseStartHero/scrollView", {-300, 0});
    shows(2, true, true);
    world.tap("rightArrow");
    shows(3, true, false);
}

TEST_F(ByTheWayTest, AFingerLeadsToTheFirstStar) {
    change([](Account& account) { account.wins[3] = 1; }); // which opens the sky
    restart();
    LobbySceneController::GetInstance().push("SelectConstellationLayer");
    world.run(4);
    auto& tour = UIRoot::GetInstance().scene().addChild("LobbyTour").add<LobbyTour>();
    tour.start(tour.findStar());
    world.run(1);
    EXPECT_TRUE(world.shows("Guide/pointer")); // how to turn the sky
    auto& sky = *world.find<SelectConstellationLayer>();
    sky.inputController().SnapTo(sky.stars().front()->starData()->starId);
    FingerPlayer player(world);
    player.before = [this](auto& deed) { shot("star_" + deed.substr(deed.rfind('/') + 1)); };
    EXPECT_TRUE(player.playUntil([] { return Extraction::lesson() == Extraction::Lesson::Together; })) << player.doing;
}
