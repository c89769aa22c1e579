// The road that everybody plays: home, land, stage, helper, team, battle, results, and on.
#include "engine/scene/Scenes.h"
#include "game/battle/flow/BattleRoute.h"
#include "game/battle/flow/GameController.h"
#include "game/core/NumberText.h"
#include "game/features/lobby/NextStage.h"
#include "game/heroes/HeroChanges.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/Loading.h"
#include "game/ui/PopupZManager.h"
#include "tests/MissionTest.h"

namespace {
struct RoadTest : MissionTest {
    // Waits until the path shows, then lets the world run on a little, also after a timeout. The
    // answer is the one from before that extra run.
    bool settles(std::string_view path) {
        bool there = world.runUntil([&] { return world.shows(path); }, 30);
        world.run(1);
        return there;
    }
    // The picture is taken before the assertion, so a failed entry leaves one too. It is named
    // after the first part of the path: "A/b" gives "A", and a path without a slash stays whole.
    void enterLobby(std::string_view first) {
        Loading::LoadScene("LobbyScene");
        bool there = settles(first);
        shot(std::string(first.substr(0, first.find('/'))));
        ASSERT_TRUE(there);
    }
    // Expects the list of helpers to be on its way. The old run is cleared before the tap, or else
    // the wait at the end would be content with the run of the mission before. An assertion that
    // fails here leaves only this helper; the calling test goes on.
    void goWithFirstHelper() {
        ASSERT_TRUE(settles("UI_FriendNode"));
        world.tap("UI_FriendNode");
        ASSERT_TRUE(settles("UI_TeamDialogNode"));
        BattleScene::GetInstance().run = nullptr;
        world.tap("MissionDetailLayer/confirmBtn_allowContinue");
        ASSERT_TRUE(world.runUntil([] { return BattleScene::GetInstance().run != nullptr; }, 20));
    }
    void win() {
        winMission();
        enterLobby("MissionCompleteLayerV2");
        ASSERT_TRUE(resultsEnd());
    }
};
} // namespace

TEST_F(RoadTest, LeadsThroughTheFirstLandIntoTheSecond) {
    change([](Account& account) { account.tutor_step = Tuto_Step::mandatory; });
    enterLobby("LobbyLayer");
    world.tap("LobbyLayer/missionBtn");
    ASSERT_TRUE(settles("UI_ThemeNodeV2"));
    world.tap("UI_ThemeNodeV2");
    ASSERT_TRUE(settles("UI_StageNode"));
    world.tap("missionDetailButton"); // a detour to the teams ends at the same stage
    ASSERT_TRUE(settles("MissionDetailPopup"));
    world.tap("MissionDetailPopup/teamBtn");
    ASSERT_TRUE(settles("TeamEditLayer"));
    auto roster = UserHeroList::current();
    std::vector<UserHeroPtr> heroes(roster->begin(), roster->end());
    // The leaders are heroes[2] for team 2 and then heroes[1] for team 1, which is why each battle
    // below expects heroes[1] in front. Each team is edited as a copy, and its whole hero
    // dictionary is replaced, so only the leader remains in it.
    for (int team : {2, 1}) { // the team edited last goes
        UserHeroTeam edited = *UserHeroTeam::list()[static_cast<std::size_t>(team)];
        edited.teamHeroDict = {{UserHeroTeam::JobRoll::Leader, heroes.at(static_cast<std::size_t>(team))}};
        HeroChanges::GetInstance().editTeam(team, edited);
    }
    world.press(Key::Back);
    ASSERT_TRUE(settles("MissionDetailPopup"));
    world.tap("MissionDetailPopup/confirmBtn_allowContinue");
    // Each name is that of the stage offered after the win, not of the one being fought. The loop
    // begins with the helpers on their way and ends by confirming the next stage, so each round
    // finds what the first one found.
    for (auto next : {"Mushroom hollow", "The old king's pond", "Edge of the wood"}) {
        goWithFirstHelper();
        EXPECT_EQ(BattleScene::GetInstance().run->inGameHeroList.front()->userHeroId, heroes[1]->userHeroId);
        win();
        auto user = User::current();
        EXPECT_EQ(world.text("TopBar/coinsLabel"), grouped(user->coin));
        EXPECT_EQ(world.text("TopBar/userNameLabel"), fmt::format("Lv {} {}", user->level, user->name));
        world.tap("nextButton");
        // The popup needn't come. If it doesn't, the wait runs out and the road goes on.
        if (settles("AddFriendPopup")) PopupZManager::getLatestPopup()->onLeftBtnClick();
        ASSERT_TRUE(settles("MissionDetailPopup"));
        EXPECT_EQ(world.text("MissionDetailPopup/missionNameLabel"), next);
        world.tap("MissionDetailPopup/confirmBtn_allowContinue");
    }
    EXPECT_TRUE(settles("UI_FriendNode"));
}

TEST_F(RoadTest, TheTopBarClimbsWithTheResultsAndNeverFallsBack) {
    change([](Account& account) { account.tutor_step = Tuto_Step::mandatory; });
    winStage(1, {{"exp", 700}, {"coin", 300}});
    auto user = User::current();
    // The climb is only worth watching if it passes a level in between: from 1 to at least 3.
    ASSERT_GE(user->level, 3);
    Loading::LoadScene("LobbyScene");
    // Not settles(), which would run on after the layer shows and miss the beginning of the climb.
    ASSERT_TRUE(world.runUntil([&] { return world.shows("MissionCompleteLayerV2"); }, 30));
    std::vector<int> levels, coins; // as they change
    // Keeps a number only when it differs from the last one kept: 1, 1, 2, 2, 3 becomes 1, 2, 3. A
    // fall from 3 to 2 would be kept as well and break the sorting checked below.
    auto note = [](std::vector<int>& seen, int number) {
        if (seen.empty() || seen.back() != number) seen.push_back(number);
    };
    for (int frame = 0; frame < 3000 && !world.shows("UI_RewardChallengeCell"); ++frame) {
        world.step();
        // From "Lv 12 Tess" this leaves " 12 Tess"; stoi skips the space and stops after 12.
        note(levels, std::stoi(world.text("TopBar/userNameLabel").substr(2)));
        std::string shown = world.text("TopBar/coinsLabel");
        // stoi would stop at the comma and read 1,234 as 1.
        std::erase(shown, ',');
        note(coins, std::stoi(shown));
    }
    EXPECT_TRUE(std::ranges::is_sorted(levels) && std::ranges::is_sorted(coins));
    EXPECT_EQ(levels.front(), 1);
    EXPECT_EQ(levels.back(), user->level);
    EXPECT_GE(levels.size(), 3u) << "each level shows";
    EXPECT_EQ(coins.back() - coins.front(), 450);
    world.run(1);
    shot("chests");
    EXPECT_EQ(world.at("MissionCompleteLayerV2/scrollView").component<Panel>()->alpha(), 0) << "chests take its place";

    ASSERT_TRUE(resultsEnd());
    world.tap("detailsBtn"); // there it climbs once more
    ASSERT_TRUE(settles("gameResultPart"));
    EXPECT_TRUE(world.text("TopBar/userNameLabel").starts_with("Lv 1 "));
    EXPECT_FALSE(world.shows("BotBar/lobbyBtn")) << "nothing leads away";
    world.press(Key::Back);
    ASSERT_TRUE(settles("nextButton"));
    EXPECT_TRUE(world.text("TopBar/userNameLabel").starts_with(fmt::format("Lv {} ", user->level)));
}

// As when somebody has played on another device meanwhile: it comes before the loading cover, or after it.
TEST_F(RoadTest, WhatTheServerSaysAtTheEndOfAMissionCanBeAnswered) {
    change([](Account& account) { account.tutor_step = Tuto_Step::mandatory; });
    for (bool wins : {true, false}) {
        SCOPED_TRACE(wins ? "he wins" : "he gives up");
        restart();
        enterLobby("LobbyLayer");
        world.start(startNextStage(1));
        ASSERT_TRUE(world.runUntil([this] { return world.root().componentBelow<GameController>(); }, 30));
        world.run(8);
        // Set up before the mission ends, so that the requests sent at its end meet the error.
        for (int i = 0; i < 9; ++i) server->next({.errorCode = "100001"});
        for (int i = 0; i < 300 && !world.shows("GeneralPopup/okButton"); ++i) {
            // Looked up anew in each round, since the controller goes away with its scene while
            // this loop is still waiting for the popup.
            if (auto* game = world.root().componentBelow<GameController>()) {
                // The argument is the change, not the new value: with 500 left it is -499, which
                // leaves 1.
                for (auto* enemy : game->inGameData.allAlivesInGameEnemyList()) // each battle is won with one blow
                    if (enemy->currentHp() > 1) enemy->updateCurrentHp(1 - enemy->currentHp());
                if (wins)
                    game->setAutoMode(true);
                else
                    game->quitMission();
            }
            if (PopupQueueController::GetInstance().getCurrentPopup()) DialogPopup::CloseDialog();
            world.run(1);
        }
        world.run(10); // until the victory has been shown
        EXPECT_TRUE(world.tap("GeneralPopup/okButton"));
        EXPECT_TRUE(world.runUntil([this] { return world.service<Scenes>().current() == "StartupScene"; }, 10));
        server->calmDown();
    }
}
