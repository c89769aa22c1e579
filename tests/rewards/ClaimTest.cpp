/*
 * Puts achievement entries into the list that the player sees and checks their order, their
 * states, their gifts and what a claim sets off. The entries are made by hand on the client, while
 * a claim goes to the server with their id, so the account there must have earned the goals that
 * are claimed. Requests, flights and popups take time, so the seconds that run between two checks
 * decide which stage of a claim a test sees.
 */
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/rewards/TaskListController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

#include <gtest/gtest.h>

namespace {
// Where a player claims his achievements
struct Claims : PlayerTest {
    TaskListController* list = nullptr;

    Claims() {
        // Thirty wins are enough for goal 12 as well, so it comes as claimable once 11 has been
        // claimed.
        change([](Account& account) { account.done["win"] = 30; });
        list = &PoolHelper::Spawn<TaskListController>(PoolType::UI, "ClaimList", &UIRoot::GetInstance().scene());
    }
    // The progress follows from done: 7 or 3 of 5 steps. As 7 lies beyond the goal, a test can see
    // that the label stops at "5 / 5". The two names at the end tell the entry under which keys
    // its id and its done flag stand.
    static ClaimEntry entry(int id, bool done, bool claimed, Dict reward = {{"credit", 10}}) {
        return ClaimEntry({{"achievement_id", id},
                           {"name", "[[achievement_win]]"},
                           {"description", "[[achievement_win_5]]"},
                           {"step", 5},
                           {"progress", done ? 7.0 : 3.0},
                           {"unlocked", done ? 1 : 0},
                           {"reward", std::move(reward)},
                           {"claimed", claimed ? 1 : 0}},
                          "achievement_id", "unlocked");
    }
    static ClaimRules achievements() {
        return {.claim = [](const ClaimEntry& entry) { return ActionClaimAchievementReward({entry.id}); },
                .followed = true};
    }
};

TEST_F(Claims, WhatCanBeTakenStandsFirst) {
    // 1 and 3 can be taken, 9 and 2 are unfinished, 5 is claimed already. 3 is handed in before 1
    // but stands after it, while 9 stays ahead of 2.
    list->show({entry(5, true, true), entry(9, false, false), entry(3, true, false), entry(1, true, false),
                entry(2, false, false)},
               achievements());
    std::string order;
    for (auto& row : list->bGrid->object().children())
        order += std::to_string(row->component<UI_ClaimNode>()->entry().id);
    EXPECT_EQ(order, "13925");
    EXPECT_EQ(list->rowOf(1)->remainderLabel->text(), "5 / 5");
    shot("list");
}

TEST_F(Claims, OnlyAWayLeadsToAGoal) {
    auto state = [](const char* extra) {
        return ClaimEntry({{"id", 1},
                           {"name", ""},
                           {"description", ""},
                           {"done", 0},
                           {"reward", Dict()},
                           {"claimed", 0},
                           {"extra", extra}},
                          "id", "done")
            .state();
    };
    EXPECT_EQ(state(R"({"incomplete_redirect": {"theme_type": 1}})"), ClaimEntry::State::Go);
    // An empty list in place of the object counts as no way, just like an empty text.
    EXPECT_EQ(state(R"({"incomplete_redirect": []})"), ClaimEntry::State::Unfinished);
    EXPECT_EQ(state(""), ClaimEntry::State::Unfinished);
}

TEST_F(Claims, ATapTellsWhatAGiftHoldsAndTheGiftOpens) {
    Dict reward{{"coin", 300}, {"energy", 5}, {"hero_limit", 5}, {"item", {{"1001", 2}, {"9001", 1}}}};
    list->show({entry(11, true, false, reward)}, achievements());
    world.run(0.1);
    EXPECT_TRUE(world.tap("ClaimRow"));
    world.run(1);
    shot("details");
    // Three counters and two kinds of items make five cells.
    EXPECT_EQ(world.at("uiGrid").children().size(), 5u);
    EXPECT_EQ(world.text("centerBtnText"), "Take");
    EXPECT_TRUE(world.tap("centerButton"));
    world.run(0.6);
    shot("gift-opens");
    EXPECT_TRUE(world.shows("OpenGift"));
    world.run(3);
    EXPECT_FALSE(world.shows("OpenGift"));
    EXPECT_TRUE(list->rowOf(12));
}

TEST_F(Claims, LongListsOpenAtOnce) {
    std::vector<ClaimEntry> entries;
    for (int id = 1; id <= 100; ++id) entries.push_back(entry(id, id % 3 == 0, id % 5 == 0));
    list->show(entries, achievements());
    // A reference to the living children, so the later count sees the rows that came meanwhile.
    auto& rows = list->bGrid->object().children();
    EXPECT_LT(rows.size(), 10u); // the others come while the first are looked at
    world.run(2);
    EXPECT_EQ(rows.size(), 100u);
    EXPECT_TRUE(list->rowOf(100));
}

TEST_F(Claims, AClaimedGiftFliesAndTheNextGoalTakesItsPlace) {
    list->show({entry(11, true, false)}, achievements());
    world.run(0.1);
    int credit = User::current()->credit;
    EXPECT_TRUE(world.tap("receiveButton"));
    world.run(0.3);
    // The model has the credit at once, while the counters on the screen wait for the flight to
    // end.
    EXPECT_EQ(User::current()->credit, credit + 10);
    auto& hub = LobbySceneController::GetInstance();
    EXPECT_TRUE(hub.countersHeld()); // it is still on its way
    world.tap("ClaimRow");           // a second tap on "Take", which is off by now
    world.run(0.5);
    EXPECT_FALSE(PopupZManager::getLatestPopup());
    world.run(1.5);
    EXPECT_FALSE(hub.countersHeld());
    ASSERT_TRUE(list->rowOf(12));
    EXPECT_EQ(list->rowOf(12)->entry().state(), ClaimEntry::State::Claimable);
    EXPECT_FALSE(list->rowOf(11));
}

TEST_F(Claims, AHeroWhoComesAsAGiftIsPresented) {
    change([](Account& account) {
        account.done["win"] = 100;
        // With 11 and 12 claimed, 13 is the next goal that the server can grant.
        account.claimedAchievements = {11, 12};
        account.zodiac = 3;
    });
    list->show({entry(13, true, false)}, achievements());
    world.run(0.1);
    EXPECT_TRUE(world.tap("receiveButton"));
    ASSERT_TRUE(world.runUntil([&] { return world.shows("HeroFirstTimeAppearPopup"); }, 3));
    auto page = PopupZManager::getLatestPopup()->basePanel()->drawOrder();
    auto& effects = UIRoot::GetInstance().object().children();
    auto ring = std::ranges::find(effects, "Template_GFX_0221", &Object::name);
    // The iterator is read below, so a missing ring must end the test here.
    ASSERT_NE(ring, effects.end());
    EXPECT_LT((*ring)->component<Panel>()->drawOrder(), page) << "the flight's rings stay behind him";
    constexpr int heroOfTheSign = 12;
    EXPECT_TRUE(std::ranges::any_of(*UserHeroList::current(),
                                    [](auto& hero) { return hero->isNew && hero->heroId == heroOfTheSign; }));
}
} // namespace
