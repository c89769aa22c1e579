#include "WatchedBattle.h"
#include "game/battle/flow/BattleRoute.h"
#include "tests/battle_flow/RandomPlayer.h"

#include <gtest/gtest.h>

// Whoever watches changes nothing: the same moves lead to the same end, whatever is shown and however long it takes.
TEST(BattleView, ShownMissionsEndAsSilentOnes) {
    auto play = [](std::uint64_t seed, bool watched) {
        SkillCatalog skills;
        RandomPlayer player(seed, skills);
        player.restarts = false;
        for (auto& hero : player.mission().run->inGameHeroList) hero->asset_key = "hero_1";
        if (watched) watch(player.mission());
        player.playMission();
        EXPECT_EQ(player.fault, "");
        auto& run = *player.mission().run;
        run.statistics.start_time = run.statistics.play_time = 0;
        run.statistics.end_time = 0;
        return run.toValue();
    };
    for (std::uint64_t seed = 1; seed <= 4; ++seed)
        EXPECT_EQ(difference(play(seed, false), play(seed, true)), "") << "seed " << seed;
}

TEST(BattleView, PauseGoesOnOrGivesUp) {
    TestMission mission;
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    auto& world = mission.world;
    world.tap("menuButton");
    world.run(0.5);
    world.tap("PausePopup/continueButton");
    world.run(0.5);
    EXPECT_FALSE(world.shows("PausePopup"));

    world.press(Key::Back);
    world.run(0.5);
    world.tap("PausePopup/quitButton");
    world.run(0.5);
    world.tap("GameQuitPopup/leftButton");
    world.run(0.5);
    EXPECT_TRUE(world.shows("PausePopup")) << "back to where the player came from";
    world.tap("PausePopup/quitButton");
    world.run(0.5);
    EXPECT_FALSE(mission.display.left);
    world.tap("GameQuitPopup/rightButton");
    mission.settle();
    EXPECT_EQ(mission.display.left, BattleDisplay::Next::Lobby);
    ASSERT_EQ(mission.services.reports.size(), 1u);
    EXPECT_FALSE(mission.services.reports[0].win);
}

TEST(BattleView, TapsAfterAVictoryDoNoHarm) {
    TestMission mission;
    mission.battle({1000});
    mission.battle({1000, 1000});
    mission.end();
    watch(mission);
    mission.startBattle();
    setDistrict(*mission.run, *mission.run->getNextDistrict()); // as a victory does, while the battle still shows
    mission.world.tap("menuButton");
    EXPECT_EQ(mission.run->inGameEnemyList.size(), 2u);
    EXPECT_EQ(mission.game->object().component<BattleView>()->characters().enemies().size(), 1u);
}

TEST(BattleView, ATapOpensASkillAndAnUnchargedOneStays) {
    TestMission mission;
    mission.battle({100000, 100000});
    mission.end();
    watch(mission);
    auto& hero = *mission.run->inGameHeroList[0];
    mission.startBattle();
    auto& world = mission.world;
    world.tap("heroInfoContainerList[0]/button");
    world.run(0.5);
    EXPECT_TRUE(world.shows("heroActiveSkillTrigger"));
    world.tap("heroActiveSkillTrigger/button");
    mission.settle();
    EXPECT_EQ(hero.activeSkillUsageCount, 0);
    EXPECT_TRUE(world.shows("heroActiveSkillTrigger"));
    world.tap("heroInfoContainerList[0]/button");
    world.run(0.5);
    EXPECT_FALSE(world.shows("heroActiveSkillTrigger")) << "a second tap closes it";
}
