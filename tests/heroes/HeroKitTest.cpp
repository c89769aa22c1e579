/*
 * Runs hero screens and popups in a player's world whose pictures come from the figures bundle,
 * installed before each test. A test spawns or awaits a piece of UI, lets the world run so that it
 * can appear, then reads labels by name or takes a shot.
 */
#include "game/heroes/HeroPickers.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/heroes/TeamTotals.h"
#include "game/heroes/UI_ItemIconNode.h"
#include "game/heroes/UI_TeamDialogNode.h"
#include "game/model/User.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

struct HeroKit : PlayerTest {
    HeroKit() { installAssets(world, *Bundle::open(PACKED_CONTENT "/bundles/figures.bundle")); }
};

TEST_F(HeroKit, ATeamShowsWhatItBringsIntoBattle) {
    auto& page =
        PoolHelper::Spawn<UI_TeamDialogNode>(PoolType::UI, "UI_TeamDialogNode", &UIRoot::GetInstance().scene());
    page.init(1, 5, User::current()->getDefaultUserHeroTeam());
    world.run(1);
    EXPECT_EQ(world.text("hpValueLabel"), fmt::to_string(TeamTotals(*page.team).hp));
    shot("teamPage");
}

TEST_F(HeroKit, WhoIsLockedMeanwhileIsNoLongerPicked) {
    auto roster = UserHeroList::current();
    std::vector<int> ids{(*roster)[0]->userHeroId, (*roster)[1]->userHeroId};
    Awaited picking(PickHeroes(
        {.heroes = {roster->begin(), roster->end()}, .enableLock = true, .selected = ids, .maxSelection = 3}));
    world.run(1);
    shot("pickSeveral");
    EXPECT_EQ(world.text("selectedValueLabel"), "2/3");
    // The lock falls on the first of the two picked heroes while the picker is still open. Its
    // selection must shrink from 2 to 1 of 3 without a tap.
    HeroRoster::change(std::array{ids[0]}, [](UserHero& hero) { hero.locked = true; });
    world.run(0.1);
    EXPECT_EQ(world.text("selectedValueLabel"), "1/3");
}

TEST_F(HeroKit, WhatIsHeldSaysWhatItIsUntilItIsLetGo) {
    auto& scene = UIRoot::GetInstance().scene();
    auto& icon = PoolHelper::Spawn<UI_ItemIconNode>(PoolType::UI, "UI_ItemIconNode", &scene);
    icon.init(LocalSettingData::current()->itemList.find(1001), 3);
    world.run(0.1);
    bool spoke = false;
    // The hold below lasts a second, so this routine looks halfway through it. The world and the
    // flag are parameters, not captures: the lambda object is gone after this statement, while the
    // routine still waits and would lose its captures.
    world.start([](TestWorld& world, bool& spoke) -> Routine {
        co_await seconds(0.5);
        spoke = world.shows("UI_ItemDescBubble");
    }(world, spoke));
    world.hold("UI_ItemIconNode", 1);
    EXPECT_TRUE(spoke);
    world.run(0.1);
    EXPECT_FALSE(world.shows("UI_ItemDescBubble"));
}

TEST_F(HeroKit, TheLeaderOfATeamIsPicked) {
    auto team = User::current()->getDefaultUserHeroTeam();
    Awaited picking(PickTeamMember(*team, UserHeroTeam::JobRoll::Leader));
    world.run(1);
    shot("picker");
    world.at("HeroSelectorPopup")
        .componentBelow<HeroTableViewController>()
        ->Filter({ElementMask::Fire | ElementMask::Water});
    world.run(0.1);
    shot("pickerFiltered");
}
