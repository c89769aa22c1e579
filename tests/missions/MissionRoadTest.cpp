/*
 * Plays the mission screens from outside: a test opens a layer by name, waits with settles until a
 * path shows, taps, and compares what the player sees with the account. The state has two sides:
 * change hands a test the server's Account, while User::current() and InfoController hold what the
 * client knows. Several tests call restart between the two, so that the client begins from the
 * altered or saved data. The results layers work on EndGameTempData, which winStage leaves behind
 * or a test stores by hand before opening them. Searches through findMission show what a new
 * launch makes of a start or a win that was cut short.
 */
#include "game/battle/flow/BattleRequests.h"
#include "game/battle/view/BattleScene.h"
#include "game/features/missions/MainMissionLayer.h"
#include "game/features/missions/MainMissionLayerV2.h"
#include "game/features/missions/MissionCompleteLayer.h"
#include "game/features/missions/MissionCompleteLayerV2.h"
#include "game/features/missions/MissionDetailLayer.h"
#include "game/features/missions/StageLayer.h"
#include "game/features/social/AddFriendPopupController.h"
#include "game/heroes/HeroChanges.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroCollection.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/model/UserGameStatus.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "tests/MissionTest.h"

namespace {
struct MissionRoad : MissionTest {
    LobbySceneController& hub() { return LobbySceneController::GetInstance(); }

    // Runs before the body of each test, so a test's own change calls build on an account with
    // this tutorial step.
    MissionRoad() { // past the tour
        change([](Account& account) { account.tutor_step = Tuto_Step::mandatory; });
    }
    bool settles(std::string_view path) { // and what moves has come to rest
        // The answer is taken before the extra run(1), so a path that shows only briefly still
        // counts as reached. On failure the whole limit of 20 has passed, and the caller decides
        // whether that ends the test.
        bool there = world.runUntil([&] { return world.shows(path); }, 20);
        world.run(1);
        return there;
    }
    // Dereferences the label without a check, so the path must already be on screen and carry a
    // Label; call it after settles. The text has to match in full.
    bool has(std::string_view path, std::string_view text) { return world.at(path).component<Label>()->text() == text; }
};

TEST_F(MissionRoad, LeadsFromTheLandsToABattle) {
    hub().open("MainMissionLayerV2");
    ASSERT_TRUE(settles("UI_ThemeNodeV2"));
    shot("lands");
    world.tap("UI_ThemeNodeV2");
    ASSERT_TRUE(settles("UI_StageNode"));
    shot("stages");
    world.tap("missionDetailButton");
    ASSERT_TRUE(settles("MissionDetailPopup"));
    shot("details");
    world.tap("MissionDetailPopup/confirmBtn_allowContinue");
    ASSERT_TRUE(settles("UI_FriendNode"));
    world.tap("UI_FriendNode");
    ASSERT_TRUE(settles("UI_TeamDialogNode"));
    shot("team");
    if (shots) { // there are finds only with their downloaded pictures
        world.tap("infoBtn");
        world.run(1);
        shot("teamInfo");
        world.tap("infoBtn");
    }
    // Read just before the start, because the check below is on the difference of 3 and not on a
    // fixed balance.
    int energy = User::current()->energy;
    world.tap("MissionDetailLayer/confirmBtn_allowContinue");
    // The tap only sets the start going. The energy and the snapshot are looked at once the battle
    // scene has its run, since before that the server's answer may still be on its way.
    ASSERT_TRUE(world.runUntil([] { return BattleScene::GetInstance().run != nullptr; }, 20));
    EXPECT_EQ(User::current()->energy, energy - 3);
    EXPECT_TRUE(SerializationZManager::GetInstance().DeserializeInGameData()) << "a kill now must not cost the energy";
}

TEST_F(MissionRoad, ResultsShowWhatWasWonAndLeadOn) {
    // Two kinds of item, one hero and 120 coins. The hero must be new to the collection, or the
    // popup awaited first below would not come.
    winStage(1, {{"item", {{"3001", 2}, {"200004", 3}}}, {"hero", List{{{"hero_id", 17}}}}, {"coin", 120}});
    hub().open("MissionCompleteLayerV2");
    ASSERT_TRUE(settles("HeroFirstTimeAppearPopup")) << "a new hero is presented";
    shot("newHero");
    world.press(Key::Back);
    ASSERT_TRUE(settles("UI_RewardChallengeCell")) << "it was a quick win";
    EXPECT_FALSE(hub().countersHeld()) << "the top bar shows what the goals brought";
    shot("chests");
    ASSERT_TRUE(resultsEnd());
    shot("results");
    EXPECT_EQ(world.at("titleAndDetailPart").position().x, 0) << "it has slid in";
    // 120 coins were found and 150 come with the win itself: DetailsOfAWinLeadBackToTheResults
    // wins the same stage without a coin find and reads 150.
    EXPECT_EQ(world.text("coinValueLabel"), "270");
    EXPECT_EQ(world.text("expValueLabel"), "60");
    // Items 3001 and 200004 and hero 17 are the three finds, so 3 + 3 + 1 = 7. Amounts do not add
    // cells, and the coins have their own label.
    EXPECT_EQ(world.at("itemRewardPart").componentsBelow<UI_RewardCell>().size(), 7u)
        << "three finds, what the three goals bring, and the chest";
    EXPECT_TRUE(StageBonuses::claimable(StageBonuses::of(1)).empty()) << "the stage's goals are claimed here";
    EXPECT_FALSE(HeroCollectionHelper::IsNewHero(17));
    world.tap("nextButton");
    ASSERT_TRUE(settles("AddFriendPopup"));
    // The popup stands between the next button and the following stage. Its left button is what
    // leads on to the details here, so the handler is called directly.
    PopupZManager::FindPopup<AddFriendPopupController>()->onLeftBtnClick();
    ASSERT_TRUE(settles("MissionDetailPopup"));
    EXPECT_TRUE(has("MissionDetailPopup/missionNameLabel", "Mushroom hollow"));
}

TEST_F(MissionRoad, AnEventsNextStageMayHaveToWaitForTheStory) {
    change([](Account& account) {
        // Pairs of stage and number of wins. They are changed on the server, so the restart below
        // is needed before the client plays stage 93 with them.
        account.wins = {{1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {6, 1}};
        account.energy = 50;
    });
    restart();
    winStage(93);
    hub().open("MissionCompleteLayerV2");
    ASSERT_TRUE(resultsEnd());
    world.tap("nextButton");
    // The friend popup may or may not come here, so its absence is no failure. Either way the road
    // must end at the list of lands and not at the details of a next stage.
    if (settles("AddFriendPopup")) PopupZManager::FindPopup<AddFriendPopupController>()->onLeftBtnClick();
    EXPECT_TRUE(settles("MainMissionLayerV2"));
    EXPECT_FALSE(world.shows("MissionDetailPopup"));
}

TEST_F(MissionRoad, AChestCountsAlsoIfTheBattleIsLost) {
    auto run = startStage(1);
    ASSERT_TRUE(run);
    // Set before the report is made, because MissionReport::lost builds it from this run.
    run->statistics.chest_open = 2;
    auto lost = ServerConnection::GetInstance().ask(ActionGameEnd(MissionReport::lost(*run)));
    ASSERT_TRUE(world.runUntil([&] { return !lost.running(); }, 10));
    change([](Account& account) { EXPECT_EQ(account.done["chest"], 2); });
}

TEST_F(MissionRoad, EventsStandBehindTheirTabs) {
    change([](Account& account) {
        account.wins = {{1, 1}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {6, 1}};
        account.items[ThemeKey::silver] = 1;
        account.energy = 50;
    });
    restart();
    hub().open("MainMissionLayerV2", {{"missionThemeType", "TimeLimit"}});
    ASSERT_TRUE(settles("UI_ThemeNodeV2"));
    shot("events");
    // The second and third tabs stay on this layer. The first is left for the end because it goes
    // straight on to the stages, where the other tabs could no longer be tapped.
    world.tap("subTabs[2]");
    world.run(1);
    shot("weekly");
    world.tap("subTabs[3]");
    world.run(1);
    shot("special");
    world.tap("subTabs[1]"); // the first tower opens at once
    ASSERT_TRUE(settles("UI_StageNode"));
    shot("tower");
    EXPECT_TRUE(world.shows("StageLayer/timeContainer"));
}

TEST_F(MissionRoad, AKeyIsSpentOnce) {
    change([](Account& account) {
        account.wins = {{1, 1}, {2, 1}, {3, 1}, {4, 1}};
        account.items[ThemeKey::silver] = 1;
    });
    restart();
    hub().open("MainMissionLayerV2", {{"missionThemeType", "TimeLimit_Locked"}, {"themeId", 6}});
    ASSERT_TRUE(settles("UI_ThemeNodeV2"));
    shot("locked");
    // Left comes first, because a refusal must leave the land locked and the key in hand for the
    // second question. With one silver key the count reads 1 after LEFT and 0 after RIGHT.
    for (auto answer : {PopupButton::LEFT, PopupButton::RIGHT}) {
        world.tap("UI_ThemeNodeV2");
        ASSERT_TRUE(settles("GeneralPopup"));
        if (answer == PopupButton::RIGHT) shot("unlock");
        auto* question = PopupZManager::FindPopup<GeneralPopupController>();
        answer == PopupButton::RIGHT ? question->onRightBtnClick() : question->onLeftBtnClick();
        world.run(1);
        EXPECT_EQ(ThemeKey::owned(ThemeKey::silver), answer == PopupButton::RIGHT ? 0 : 1);
    }
    world.run(3);
    shot("unlocked");
    // Now that the land is unlocked, the same tap leads to the stages. A second question would
    // keep them from showing and fail the test.
    world.tap("UI_ThemeNodeV2");
    EXPECT_TRUE(settles("UI_StageNode"));
}

TEST_F(MissionRoad, NoMishapCostsAKey) {
    change([](Account& account) { account.items[ThemeKey::silver] = 1; });
    // The body is written to get through when something fails on the way: the results of settles
    // are not asserted, and the popup is looked up with a null check, since a mishap may keep it
    // from opening.
    everyMishap([&] {
        hub().open("MainMissionLayerV2", {{"missionThemeType", "TimeLimit_Locked"}, {"themeId", 6}});
        settles("UI_ThemeNodeV2");
        world.tap("UI_ThemeNodeV2");
        settles("GeneralPopup");
        if (auto* question = PopupZManager::FindPopup<GeneralPopupController>()) question->onRightBtnClick();
        world.run(3);
    });
}

TEST_F(MissionRoad, TheGiantCountsBlowsAndTheDaysFights) {
    hub().open("MainMissionLayerV2", {{"missionThemeType", "WorldBoss"}});
    ASSERT_TRUE(settles("UI_ThemeNodeV2"));
    shot("boss");
    world.tap("UI_ThemeNodeV2");
    ASSERT_TRUE(settles("UI_WorldBossRankNode"));
    shot("ranks");
    world.tap("tabs[2]");
    world.run(1);
    shot("prizes");
    EXPECT_TRUE(world.shows("worldBossRewardController/UI_WorldBossRewardNode"));
    // The button lies in the prize tab, so this also shows that the way into the fight, by the
    // choice of a friend, is open from there.
    world.tap("worldBossRewardController/battleContinueBtn");
    EXPECT_TRUE(settles("UI_FriendNode"));
}

TEST_F(MissionRoad, TheGoddessGivesEachGiftOnce) {
    change([](Account& account) { account.wins = {{1, 1}, {2, 1}}; });
    // Taken before the layer opens. Only a rise is checked, so the test does not depend on what
    // the single gifts are worth.
    int credit = User::current()->credit;
    hub().open("GoddessMissionLayer");
    ASSERT_TRUE(settles("bGrid/UI_GoddessMissionMsgNode"));
    shot("wishes");
    world.tap("receiveAllBtn");
    world.run(3);
    shot("wishesTaken");
    EXPECT_FALSE(world.shows("bGrid/receiveButton"));
    EXPECT_GT(User::current()->credit, credit);
}

TEST_F(MissionRoad, AMissionWhoseStartWasNeverAnsweredIsFoundAgain) {
    int energy = User::current()->energy;
    hub().open("MissionDetailLayer", {{"map_id", 1}});
    ASSERT_TRUE(settles("UI_TeamDialogNode"));
    // Only the reply is lost, so the server has carried out the start and taken the energy while
    // the client knows nothing of it. Two are queued so that a repeated request goes unanswered as
    // well.
    for (int tries = 0; tries < 2; ++tries) server->next({.loseReply = true});
    world.tap("MissionDetailLayer/confirmBtn_allowContinue");
    world.run(3);
    restart();
    for (int launches = 0; launches < 2; ++launches) { // the second finds the snapshot
        // The search runs while the world does, so value() is read only after running() has turned
        // false. The assertion before it keeps an unfinished search from being read.
        Awaited search(BattleScene::GetInstance().findMission());
        ASSERT_TRUE(world.runUntil([&] { return !search.running(); }, 10));
        auto found = search.value();
        ASSERT_TRUE(found);
        EXPECT_EQ(found->map->map_id, 1);
        EXPECT_EQ(found->missionBonusList.size(), StageBonuses::of(1).size());
        // Checked after both launches: had either of them started the mission anew instead of
        // finding it, the account would be another 3 short.
        change([&](Account& account) { EXPECT_EQ(account.energy, energy - 3) << "it is paid once"; });
        restart();
    }
}

TEST_F(MissionRoad, AWinShowsItsResultsOnceHoweverOftenTheGameIsClosed) {
    auto won = startStage(1);
    ASSERT_TRUE(won);
    // Together with the saved snapshot this is the state of a game closed after the win but before
    // its report was answered. The next launch has to deliver the report from the snapshot.
    won->reportPending = true;
    SerializationZManager::GetInstance().SerializeInGameData(won->packed(), false);
    auto launch = [&] { // and whether results wait for the lobby then
        restart();
        for (int looks = 0; looks < 2; ++looks) { // he wanted another account, and thinks better of it
            Awaited search(BattleScene::GetInstance().findMission());
            EXPECT_TRUE(world.runUntil([&] { return !search.running(); }, 10));
            EXPECT_FALSE(search.value()) << "nothing to go on with";
        }
        return InfoController::GetInstance().getInstanceInfo<EndGameTempData>() != nullptr;
    };
    // Both launches must find results waiting. That makes two launches with two searches each,
    // four chances to report the same win, and yet the server may count only one.
    EXPECT_TRUE(launch());
    EXPECT_TRUE(launch()) << "he had closed the game before he saw them";
    change([](Account& account) { EXPECT_EQ(account.wins[1], 1); });
    // Opening the results is what uses them up. After that a launch must not bring them back,
    // although the win itself stays on the account.
    hub().open("MissionCompleteLayerV2");
    world.run(1);
    EXPECT_FALSE(launch());
}

TEST_F(MissionRoad, AStartThatFailedIsNeverAskedForAgain) {
    // Asks the server's account and not the client: the id of the running mission, or 0 if none is
    // running.
    auto playing = [&] {
        int id = 0;
        change([&](Account& account) { id = account.mission.running ? account.mission.id : 0; });
        return id;
    };
    // A launch that must find nothing to go on with. It is used both when no mission exists and
    // when one runs that was started elsewhere.
    auto launch = [&] {
        restart();
        Awaited search(BattleScene::GetInstance().findMission());
        EXPECT_TRUE(world.runUntil([&] { return !search.running(); }, 10));
        EXPECT_FALSE(search.value());
    };
    enum Failure { Refused, Lost, LostAndNoticed };
    for (auto failure : {Refused, Lost, LostAndNoticed}) {
        SCOPED_TRACE(failure);
        bool refused = failure == Refused;
        hub().open("MissionDetailLayer", {{"map_id", 1}});
        ASSERT_TRUE(settles("UI_TeamDialogNode"));
        // Two answers are queued, so that a second try fares like the first. A refusal reaches the
        // client as an error code, whereas a lost request never reaches the server, so in both
        // cases no mission begins.
        for (int tries = 0; tries < 2; ++tries)
            server->next({.errorCode = refused ? "2000" : "", .loseRequest = !refused});
        world.tap("MissionDetailLayer/confirmBtn_allowContinue");
        // The player sees a different popup for a refusal than for a lost connection, and it has
        // to be there before the account is looked at.
        ASSERT_TRUE(settles(refused ? "GeneralPopup" : "FindNetworkPopup"));
        ASSERT_EQ(playing(), 0);
        if (failure == LostAndNoticed) launch(); // which hears that there is no mission
        time = DateTimeHelper::getCurrentTimeStamp();
        // Sent straight to the server, past the client, which therefore has no knowledge of this
        // mission.
        ask({{"c", "g"}, {"a", "s"}, {"f", 0}, {"h", 1}, {"m", 1}}); // on another device of the account
        int elsewhere = playing();
        ASSERT_GT(elsewhere, 0);
        launch(); // perhaps before the player has read why he was refused
        // The same id must still be running. If the launch repeated the failed start, or took the
        // other device's mission for its own, the id would change or the search in launch would
        // find something.
        EXPECT_EQ(playing(), elsewhere);
        // Ends the other device's mission, since the next failure begins with the check that
        // nothing is running.
        change([](Account& account) { account.mission.running = false; });
    }
}

TEST_F(MissionRoad, NoMishapCostsEnergyOrWinnings) {
    everyMishap([&] {
        hub().open("MissionDetailLayer", {{"map_id", 1}});
        settles("UI_TeamDialogNode");
        world.tap("MissionDetailLayer/confirmBtn_allowContinue");
    });
}

TEST_F(MissionRoad, TheResultsButtonsComeWhateverFails) {
    winStage(1);
    // A copy, because the layer uses up the stored results when it opens; every try below puts
    // them back from here.
    auto end = *InfoController::GetInstance().getInstanceInfo<EndGameTempData>();
    everyMishap([&] {
        later(std::chrono::seconds(2)); // else the server knows the last try's requests
        InfoController::GetInstance().setInstanceInfo(end);
        hub().open("MissionCompleteLayerV2");
        // Chests, failures and popups can come in varying order, so up to nine rounds tap a chest
        // if one is offered, let time pass and answer what has popped up. The loop ends early once
        // the button is there.
        for (int i = 0; i < 9 && !world.shows("lobbyButton"); ++i) {
            if (world.shows("UI_RewardChallengeCell/button")) world.tap("UI_RewardChallengeCell/button");
            world.run(6);
            answerPopups();
        }
        EXPECT_TRUE(world.shows("lobbyButton"));
    });
}

TEST_F(MissionRoad, AChestThatNobodyOpenedComesByPost) {
    // The first pass expects no letter even after its restart, so closing the game does not send
    // the chest by itself. The letter for one win is there after the next: three wins give 0, 1
    // and 2.
    for (int letters : {0, 1, 2}) {
        winStage(1);
        restart(); // before he could choose
        change([&](Account& account) {
            auto title = [](auto& letter) { return letter.title; };
            EXPECT_EQ(std::ranges::count(account.mails, "[[message_chest_title]]", title), letters);
        });
    }
}

TEST_F(MissionRoad, ASideMissionPaysOnceAndTheNextTakesItsTime) {
    change([](Account& account) { account.done = {{"win", 3}, {"upgrade", 1}}; });
    hub().open("SideMissionLayer");
    ASSERT_TRUE(settles("SideMissionLayer/claimBtn"));
    shot("sideMission");
    int coin = User::current()->coin, credit = User::current()->credit;
    // The taps are only 0.1 apart, so the second falls while the first claim is still under way.
    // The 500 coins below must then be paid once, not twice.
    for (int tap = 0; tap < 2; ++tap) world.tap("SideMissionLayer/claimBtn"), world.run(0.1);
    ASSERT_TRUE(settles("SideMissionLayer/refreshNowBtn")) << "the next card waits";
    EXPECT_FALSE(PopupZManager::getLatestPopup()) << "the second tap was refused";
    shot("sideMissionWaits");
    EXPECT_EQ(User::current()->coin, coin + 500);
    // First the waiting time is bought off, then the mission itself, each after a confirmation
    // with the right button. The 15 credits are the price of both together.
    for (auto button : {"SideMissionLayer/refreshNowBtn", "SideMissionLayer/payBtn"}) {
        world.tap(button);
        ASSERT_TRUE(settles("GeneralPopup"));
        PopupZManager::FindPopup<GeneralPopupController>()->onRightBtnClick();
        world.run(2);
    }
    EXPECT_EQ(User::current()->credit, credit - 15);
}

TEST_F(MissionRoad, NoMishapCostsASideMissionsGifts) {
    change([](Account& account) { account.done = {{"win", 3}, {"upgrade", 1}}; });
    everyMishap([&] {
        later(std::chrono::seconds(2)); // else the server knows the last try's requests
        hub().open("SideMissionLayer");
        if (settles("SideMissionLayer/claimBtn")) world.tap("SideMissionLayer/claimBtn");
    });
}

TEST_F(MissionRoad, DetailsOfAWinLeadBackToTheResults) {
    winStage(1, {{"item", {{"3001", 2}, {"200004", 3}}}, {"hero", List{{{"hero_id", 17}}}}});
    // Hero 17 is saved beforehand, so that he is not presented as new before the results.
    HeroCollectionHelper::SaveHero(17);
    auto end = *InfoController::GetInstance().getInstanceInfo<EndGameTempData>();
    // Nine combos, three of size 3, two of size 4 and one each of 5, 6, 8 and 11, to fill the
    // details with unlike sizes.
    for (int size : {3, 3, 3, 4, 4, 5, 6, 8, 11}) end.bestComboBlockList.emplace_back().blockSize = size;
    end.best_oneElement_DiceCleared = 47;
    end.best_twoElement_DiceCleared = 12;
    end.highest_totalDamageInOneTurn = 1234567;
    end.cumulative_Damage = 23456789;
    end.total_DiceCleared = 1365;
    end.play_time = 1454;
    InfoController::GetInstance().setInstanceInfo(std::move(end));
    hub().open("MissionCompleteLayerV2");
    ASSERT_TRUE(resultsEnd());
    world.tap("detailsBtn");
    ASSERT_TRUE(settles("gameResultPart"));
    world.run(3);
    shot("details1");
    // This is the best single turn, with separators, and not the larger cumulative damage.
    EXPECT_EQ(world.text("damageLabel"), "1,234,567");
    auto* layer = LayerController::GetInstance().GetLayer<MissionCompleteLayer>();
    // Each click on the layer goes one part further: from the game's result to coins and
    // experience, then to the items, and after the loop back to the results with their buttons.
    for (auto part : {"coinsAndExpPart", "itemRewardPart"}) {
        layer->onLayerButtonClick();
        ASSERT_TRUE(settles(part));
        world.run(6);
        shot(part);
        // part is a plain character pointer, so one side must be a std::string for the texts to be
        // compared and not the addresses.
        if (part == std::string("coinsAndExpPart")) {
            EXPECT_TRUE(has("UI_HeroRewardDetailNode/skillExpLabel", "+5"));
        }
    }
    layer->onLayerButtonClick();
    ASSERT_TRUE(settles("nextButton"));
    EXPECT_EQ(world.text("MissionCompleteLayerV2/coinValueLabel"), "150") << "as he left them";
}

TEST_F(MissionRoad, TheOlderResultsHaveTheGoddessesWords) {
    winStage(1);
    hub().open("MissionCompleteLayer");
    ASSERT_TRUE(settles("gameResultPart"));
    auto* layer = LayerController::GetInstance().GetLayer<MissionCompleteLayer>();
    Tuto_Data tutorial; // whose mission this was
    tutorial.tutor_step = Tuto_Step::Finished_BATTLE;
    // Stored before setPhase, which takes no object and so has to work on the current tutorial
    // data.
    InfoController::GetInstance().setInstanceInfo(std::move(tutorial));
    Tuto_Data::setPhase(Tuto_Phase::FollowScout);
    for (int tap = 0; tap < 5 && !world.shows("DialogPopup"); ++tap) {
        layer->onLayerButtonClick();
        world.run(5);
    }
    ASSERT_TRUE(settles("DialogPopup"));
    // Taps through the dialog line by line, however many there are up to nine. Reading it to the
    // end is what moves the phase from FollowScout to Download.
    for (int line = 0; line < 9 && world.shows("DialogPopup"); ++line) {
        world.tap("DialogPopup/tapArea");
        world.run(1);
    }
    EXPECT_EQ(Tuto_Data::current()->current_phase, Tuto_Phase::Download);
}

TEST_F(MissionRoad, AnEditedTeamShowsBeforeItSetsOut) {
    hub().open("MissionDetailLayer", {{"map_id", 1}});
    ASSERT_TRUE(settles("UI_TeamDialogNode"));
    auto* layer = LayerController::GetInstance().GetLayer<MissionDetailLayer>();
    world.tap("MissionDetailLayer/rightArrow");
    world.run(1);
    // Looks up the shown page anew at each call, so after the edit it gives the team as it is then
    // and not one remembered from before.
    auto shown = [&] { return layer->pager->shown()->component<UI_TeamDialogNode>()->team; };
    int team = shown()->team_id;
    EXPECT_EQ(team, 2);
    UserHeroTeam edited = *shown();
    // A reference into the edited copy, so the last check compares the page with the changed
    // leader.
    auto& heroes = edited.teamHeroDict;
    heroes[UserHeroTeam::JobRoll::Leader] =
        UserHeroTeam::list().front()->teamHeroDict.at(UserHeroTeam::JobRoll::Member_1);
    hub().push("GoddessMissionLayer"); // on the way to the teams
    ASSERT_TRUE(settles("GoddessMissionLayer"));
    // Teams are addressed here by position and not by id: team 2 is at index 1.
    HeroChanges::GetInstance().editTeam(team - 1, edited);
    hub().back();
    world.run(2);
    EXPECT_EQ(shown()->team_id, team);
    EXPECT_EQ(shown()->teamHeroDict.at(UserHeroTeam::JobRoll::Leader), heroes[UserHeroTeam::JobRoll::Leader]);
}

// Cards, islands and the server agree, day by day.
TEST_F(MissionRoad, LandsAreOpenOnTheirDays) {
    // Land to number of days on which it was open, out of the 14 that are played through.
    std::map<int, int> days;
    for (int day = 0; day < 14; ++day) {
        useServedTables();
        InfoController::GetInstance().setInstanceInfo(readSettings());
        for (auto& theme : LocalSettingData::current()->themeList) {
            using enum MissionThemeType;
            auto kind = theme->missionThemeType;
            if (kind == None || kind == Normal || kind == Newbie || kind == Junior || kind == Special) continue;
            // Filled up before each start, so that a refusal comes from the land being closed and
            // not from energy spent on the lands before.
            change([](Account& account) { account.energy = 50; });
            int stage = Themes::stages(theme->theme_id).front()->map_id;
            Dict started = ask({{"c", "g"}, {"a", "s"}, {"f", 0}, {"h", 1}, {"m", stage}});
            ThemeAccess access(*Themes::find(theme->theme_id));
            // A land the player has not reached yet is left out of both the comparison and the
            // count.
            if (access.state == ThemeAccess::State::NotReached) continue;
            EXPECT_EQ(started.at("suc") == 1, access.isOpen()) << "land " << theme->theme_id << " on day " << day;
            if (!access.isOpen()) {
                EXPECT_EQ(started.at("err_msg"), "[[theme_closed]]");
            }
            days[theme->theme_id] += access.isOpen();
        }
        hub().open("MainMissionLayerV2", {{"missionThemeType", "Weekly"}});
        ASSERT_TRUE(settles("UI_ThemeNodeV2"));
        for (int land = 11; land <= 14; ++land) { // they come back soon, so they are listed
            auto* card = LayerController::GetInstance().GetLayer<MainMissionLayerV2>()->cardOf(land);
            EXPECT_TRUE(card && card->access().isOpen() == card->button().touchable()) << land;
        }
        hub().open("MainMissionLayer", {{"displayThemeType", "Weekly"}});
        ASSERT_TRUE(settles("UI_ThemeNode"));
        auto* islands = LayerController::GetInstance().GetLayer<MainMissionLayer>();
        // Unlike the cards above, which also stand for closed lands, an island exists only while
        // its land is open.
        for (int land : {3, 5, 11, 12, 13, 14})
            EXPECT_EQ(islands->islandOf(land) != nullptr, ThemeAccess(*Themes::find(land)).isOpen()) << land;
        later(std::chrono::days(1));
    }
    // Land 3 is open on all 14 days, lands 11 to 14 on two days each, once in every seven if they
    // keep to a week. Land 6 needs a key, which nobody uses here, so it stays at 0.
    for (auto [land, open] : {std::pair(3, 14), {5, 10}, {6, 0}, {8, 12}, {11, 2}, {12, 2}, {13, 2}, {14, 2}})
        EXPECT_EQ(days[land], open) << "land " << land;
}

TEST_F(MissionRoad, ACardClosesWithItsLandAndTheNextOneOpens) {
    // A copy, so that the changed window does not touch the shared table.
    auto land = std::make_shared<Theme>(*LocalSettingData::current()->themeList.find(5));
    auto next = std::make_shared<Theme>(*land);
    // The first land ends at now + 3 and the next begins at now + 4. After run(5) both moments
    // have passed, and the cards must have changed by themselves, as show is not called again.
    land->window.to = DateTimeHelper::getCurrentTimeStamp() + 3;
    next->window.from = land->window.to + 1;
    auto& card = PoolHelper::Spawn<UI_ThemeNodeV2>(PoolType::UI, "UI_ThemeNodeV2", &world.root());
    auto& nextCard = PoolHelper::Spawn<UI_ThemeNodeV2>(PoolType::UI, "UI_ThemeNodeV2", &world.root());
    card.show(land);
    nextCard.show(next);
    EXPECT_TRUE(card.button().touchable());
    EXPECT_FALSE(nextCard.button().touchable());
    world.run(5);
    EXPECT_FALSE(card.button().touchable());
    EXPECT_TRUE(nextCard.button().touchable());
    EXPECT_TRUE(world.shows("UI_ThemeNodeV2/reasonLabel"));
}

TEST_F(MissionRoad, StagesShowTheirStarsHoweverLateTheAnswer) {
    // Drops what the client knows of the goals, so the stage nodes are built first and must take
    // up their stars when the answer comes.
    StageBonuses::forget();
    hub().open("StageLayer", {{"theme_id", 1}});
    ASSERT_TRUE(settles("UI_StageNode"));
    EXPECT_TRUE(world.shows("UI_StageNode/starSpriteList[0]"));
}

TEST_F(MissionRoad, HiddenLandsOpenAndCloseFromNearToo) {
    change([](Account& account) {
        account.wins = {{8, 1}}; // which opens the screen
        // Two of each kind, because each of the two lands is opened twice, once from afar and once
        // from near.
        account.items[ThemeKey::silver] = account.items[ThemeKey::gold] = 2;
    });
    restart();
    hub().open("LockedMissionLayer");
    ASSERT_TRUE(settles("UI_ThemeNode"));
    shot("hidden");
    auto* islands = dynamic_cast<MainMissionLayer*>(LayerController::GetInstance().getCurrentLayer());
    for (int land : {10, 6}) { // behind a golden and a silver key
        ASSERT_TRUE(islands->islandOf(land));
        // The first unlocking starts from afar and leaves the view near the island. When the time
        // is over the view stays there, so the second pass asks for the key from near.
        for (bool near : {false, true}) {
            EXPECT_EQ(islands->isNear(), near);
            world.tap("UI_ThemeNode");
            ASSERT_TRUE(settles("GeneralPopup"));
            PopupZManager::FindPopup<GeneralPopupController>()->onRightBtnClick();
            ASSERT_TRUE(settles("UI_MapNode"));
            later(std::chrono::days(1));
            world.run(100);
            EXPECT_FALSE(world.shows("UI_MapNode")) << "its time is over";
        }
        shot("hiddenAgain");
        // Back leads from the near view to the far one, which the first pass for the next land
        // expects; the button after it then changes which land is shown.
        islands->onTopBarBackBtnClick();
        world.run(2);
        world.tap("missionThemeButton");
        world.run(1);
        shot("hiddenOthers");
    }
}
} // namespace
