/*
 * Lets a TestMission fight its battle in front of a real BattleView, while the questions a player
 * would answer go on to the test's own display. watch installs both bundles at once and leaves a
 * callback in mission.shownBy, which adds a WatchedBattle to the battle object it is given. The
 * callback and the view hold the mission and its display by reference, so the mission has to
 * outlive both.
 */
#pragma once
#include "engine/assets/AssetLoader.h"
#include "game/battle/view/BattleView.h"
#include "game/ui/UIRoot.h"
#include "tests/battle_flow/TestMission.h"

// Shows everything. What the player would answer comes from the test.
struct WatchedBattle : BattleView {
    explicit WatchedBattle(TestDisplay& player) : player(player) {}
    TestDisplay& player;
    // May stay empty, then both overrides go straight on to BattleView.
    std::function<void(BattleView&)> beforeAllIsRefreshed; // what has been dealt in the round was shown by then

    Routine effectsCountedDown() override {
        if (beforeAllIsRefreshed) beforeAllIsRefreshed(*this);
        return BattleView::effectsCountedDown();
    }
    Routine battleWon(std::vector<ShownReward> rewards) override {
        if (beforeAllIsRefreshed) beforeAllIsRefreshed(*this);
        return BattleView::battleWon(std::move(rewards));
    }
    void leaveBattle(Next next) override { player.leaveBattle(next); }
    Returning<bool> offerContinue(int price, Reward atStake) override {
        return player.offerContinue(price, std::move(atStake));
    }
    Returning<bool> offerCredits(int) override { return {}; }
    Returning<LoseAdviceChoice> adviseAfterDefeat() override { return {}; }
    Routine showError(std::string text, bool noNetwork) override {
        return player.showError(std::move(text), noNetwork);
    }
};

inline void watch(TestMission& mission) {
    installAssets(mission.world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
    installAssets(mission.world, *Bundle::open(PACKED_CONTENT "/bundles/figures.bundle"));
    mission.shownBy = [&mission](Object& battle) -> BattleDisplay& {
        // The scene belongs to the UIRoot singleton, so it would outlast the battle.
        UIRoot::GetInstance().scene().destroy(); // of the battle before
        return battle.add<WatchedBattle>(mission.display);
    };
}
