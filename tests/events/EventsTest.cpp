#include "game/features/events/EventLayer.h"
#include "game/features/events/LoginBonusPopupController.h"
#include "game/features/events/MissionLayer.h"
#include "game/features/events/UI_LoginBonus.h"
#include "game/model/User.h"
#include "tests/PlayerTest.h"

#include <gtest/gtest.h>

namespace {
struct Events : PlayerTest {};

TEST_F(Events, ATaskIsTakenAndTheNextOneMeanwhile) {
    change([](Account& account) {
        for (auto kind : {"win", "upgrade", "chest"}) account.day.done[kind] = 5;
        for (auto kind : {"win", "summon"}) account.done[kind] = 30;
    });
    open("MissionLayer");
    shot("tasks");
    int credit = User::current()->credit;
    EXPECT_TRUE(world.tap("dailyMissionController/receiveButton"));
    world.run(1);
    EXPECT_EQ(User::current()->credit, credit + 5);
    shot("tasks-taken");
    world.tap("tabs[1]");
    world.run(1);
    shot("achievements");
    world.tap("achievementController/receiveButton");
    world.run(0.5);
    shot("achievements-fly");
    world.run(2);
    shot("achievements-next");
    world.tap("tabs[2]");
    world.run(1);
    shot("weekly");
}

TEST_F(Events, Trades) {
    open("EventLayer");
    shot("events");
    world.tap("tabs[3]");
    world.run(1);
    shot("events-mission");
}

TEST_F(Events, TheChestOpens) {
    auto& chest = world.service<Templates>().create("UI_LoginBonus", UIRoot::GetInstance().scene());
    world.run(1);
    shot("chest");
    EXPECT_TRUE(world.tap("claimBtn"));
    world.run(0.7);
    shot("chest-open");
    world.run(0.9);
    shot("chest-gift");
    world.run(3);
    shot("calendar");
    (void)chest;
}
} // namespace
