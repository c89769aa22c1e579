// What the tutorial has beside its road: nobody is led there yet
#include "engine/template/Templates.h"
#include "game/features/tutorial/ChooseStartHeroController.h"
#include "game/features/tutorial/ChooseStartHeroLayer.h"
#include "game/model/Tuto_Data.h"
#include "tests/PlayerTest.h"

namespace {
// Opens two screens for choosing a first hero directly, one by its layer name and one from its
// template, and checks by taps and drags what they show, what gets saved and which screen follows.
struct ByTheWayTest : PlayerTest {};
} // namespace

TEST_F(ByTheWayTest, ANewPlayerMeetsHisFirstHeroBeforeHeTellsWhoHeIs) {
    open("ChooseStartHeroLayer");
    EXPECT_EQ(world.text("ChooseStartHeroLayer/nameLabel"), "Pip");
    // No hero is preselected: his picture comes with the tap on a container below, which also puts
    // the pointer away.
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
    // A full-width blank follows the ordinary one, so trimming plain spaces alone would let this
    // name pass.
    world.type("CreateUserLayer/inputName", " \u3000");
    EXPECT_FALSE(world.tap("CreateUserLayer/confirmBtn")) << "blanks alone are no name";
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
    // This second tap has to be ignored: were it counted, the strip would go from 3 to 1 instead
    // of 2.
    world.tap("leftArrow"); // it is turning already
    shows(2, true, true);
    // Dragged to the right by 300, the strip goes back one page, from 2 to 1.
    world.drag("ChooseStartHero/scrollView", {300, 0});
    shows(1, true, true);
    world.tap("leftArrow");
    shows(0, false, true);
}
