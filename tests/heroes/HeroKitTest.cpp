#include "game/heroes/HeroPickers.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/heroes/TeamTotals.h"
#include "game/heroes/UI_TeamDialogNode.h"
#include "game/model/User.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

struct HeroKit : PlayerTest {
    HeroKit() { installAssets(world, *Bundle::open(PACKED_CONTENT "/bundles/figures.bundle")); }
};

TEST_F(HeroKit, ATeamShowsWhatItBringsIntoBattle) {
    auto& page =
        *PoolHelper::Spawn<UI_TeamDialogNode>(PoolType::UI, "UI_TeamDialogNode", &UIRoot::GetInstance().scene());
    page.init(1, 5, User::current()->getDefaultUserHeroTeam());
    world.run(1);
    EXPECT_EQ(world.text("hpValueLabel"), fmt::to_string(TeamTotals(*page.team).hp));
    shot("teamPage");
}

TEST_F(HeroKit, TheLeaderOfATeamIsPicked) {
    auto team = User::current()->getDefaultUserHeroTeam();
    auto picking = PickTeamMember(*team, UserHeroTeam::JobRoll::Leader);
    world.run(1);
    shot("picker");
}
