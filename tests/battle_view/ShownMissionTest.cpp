#include "engine/assets/AssetLoader.h"
#include "game/battle/view/BattleView.h"
#include "game/ui/UIRoot.h"
#include "tests/battle_flow/RandomPlayer.h"

#include <gtest/gtest.h>

namespace {
// Shows everything. What the player would answer comes from the test.
struct WatchedBattle : BattleView {
    explicit WatchedBattle(TestDisplay& player) : player(player) {}
    TestDisplay& player;

    void leaveBattle(Next next) override { player.leaveBattle(next); }
    Routine offerContinue(int price, Reward atStake, bool& accepted) override {
        return player.offerContinue(price, std::move(atStake), accepted);
    }
    Routine offerCredits(int, bool&) override { return {}; }
    Routine adviseAfterDefeat(LoseAdviceChoice&) override { return {}; }
    Routine showError(std::string text, bool noNetwork) override {
        return player.showError(std::move(text), noNetwork);
    }
};

void watch(TestMission& mission) {
    installAssets(mission.world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
    installAssets(mission.world, *Bundle::open(PACKED_CONTENT "/bundles/figures.bundle"));
    mission.shownBy = [&mission](Object& battle) -> BattleDisplay& {
        UIRoot::GetInstance().scene().destroy(); // of the battle before
        return battle.add<WatchedBattle>(mission.display);
    };
}
} // namespace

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
