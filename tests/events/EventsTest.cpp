#include "engine/template/Templates.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/events/EventLayer.h"
#include "game/features/events/LoginBonusPopupController.h"
#include "game/features/events/LuckyDraw.h"
#include "game/features/events/UI_LoginBonus.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/model/UserItem.h"
#include "tests/PlayerTest.h"

#include <gtest/gtest.h>

namespace {
struct EventsTest : PlayerTest {
    void playALot() {
        change([](Account& account) {
            for (auto kind : {"win", "upgrade", "chest", "summon", "spend"}) account.done[kind] = 30;
        });
    }
    TaskListController& list(std::string_view path) { return *world.at(path).component<TaskListController>(); }
    void take(std::string_view path, int id) {
        auto* row = list(path).rowOf(id);
        if (!row) throw std::runtime_error("no such row");
        row->receiveButton->click();
    }
};

TEST_F(EventsTest, TasksAreTakenOneAfterTheOther) {
    playALot();
    open("MissionLayer");
    shot("tasks");
    int credit = User::current()->credit, coin = User::current()->coin;
    auto& daily = list("dailyMissionController");
    take("dailyMissionController", 1);
    world.run(0.3);
    take("dailyMissionController", 2); // while the first gift still flies
    world.run(2);
    shot("tasks-taken");
    EXPECT_EQ(User::current()->credit, credit + 5);
    EXPECT_EQ(User::current()->coin, coin + 500);
    EXPECT_EQ(daily.rowOf(1)->entry().state(), ClaimEntry::State::Claimed);
    EXPECT_TRUE(world.shows("dailyMissionRedIcon"));
    take("dailyMissionController", 3);
    world.run(2);
    EXPECT_FALSE(world.shows("dailyMissionRedIcon"));

    world.tap("tabs[1]");
    world.run(1);
    shot("achievements");
    EXPECT_TRUE(daily.bGrid->object().children().empty());
    take("achievementController", 11);
    world.run(1.2);
    shot("achievements-slide");
    world.run(1);
    EXPECT_TRUE(list("achievementController").rowOf(12));
    EXPECT_FALSE(LobbySceneController::GetInstance().countersHeld());
}

TEST_F(EventsTest, ARefusedClaimCanBeTriedAgain) {
    playALot();
    open("MissionLayer");
    int credit = User::current()->credit;
    server->next({.errorCode = "7"});
    server->next({.errorCode = "7"}); // its own second try
    take("dailyMissionController", 1);
    world.run(5);
    world.tap("leftButton");
    world.run(1);
    auto& button = *list("dailyMissionController").rowOf(1)->receiveButton;
    EXPECT_TRUE(button.touchable());
    EXPECT_FALSE(LobbySceneController::GetInstance().countersHeld());
    button.click();
    world.run(2);
    EXPECT_EQ(User::current()->credit, credit + 5);
}

// Whatever happens on the way, each gift comes once, client and server agree, and nothing stays held.
TEST_F(EventsTest, ClaimsOutliveEveryMishap) {
    change([](Account& account) { account.items = {{3001, 5}}; });
    everyMishap([&] {
        later(std::chrono::minutes(1)); // else the server takes it for the last one's repetition
        open("EventLayer");
        world.tap("tabs[2]");
        world.run(1);
        take("pages[2]/tasks", 1);
        world.tap("tabs[3]"); // before the answer is there
    });
    EXPECT_FALSE(LobbySceneController::GetInstance().countersHeld());
}

TEST_F(EventsTest, ShardsAreTradedAsLongAsTheyLast) {
    change([](Account& account) { account.items = {{3001, 5}, {3002, 1}}; });
    ResponseParserHelper::updateUserItem(ask({{"i", {{"ui", List()}}}}).at("i").as_object());
    open("EventLayer");
    world.tap("tabs[2]");
    world.run(1);
    shot("trades");
    auto& trades = list("pages[2]/tasks");
    for (int trade = 1; trade <= 2; ++trade) {
        take("pages[2]/tasks", 1);
        world.run(2);
        EXPECT_EQ(trades.rowOf(1)->entry().progress, trade);
    }
    shot("trades-short");
    EXPECT_EQ(trades.rowOf(1)->entry().state(), ClaimEntry::State::Short);
    EXPECT_EQ(trades.rowOf(2)->entry().state(), ClaimEntry::State::Claimable); // takes one of each
    take("pages[2]/tasks", 2);
    world.run(2);
    EXPECT_EQ(trades.rowOf(2)->entry().state(), ClaimEntry::State::Short);
    EXPECT_EQ(world.text("pages[2]/typeLabel"), "You have 0");
}

TEST_F(EventsTest, AnEventEndsWhileItIsWatched) {
    open("EventLayer");
    world.tap("tabs[3]");
    world.run(1);
    shot("banners");
    world.tap("UI_EventBannerNode");
    world.run(1);
    shot("event");
    auto& tasks = list("pages[3]/tasks");
    EXPECT_FALSE(tasks.bGrid->object().children().empty());
    world.clock.setDate(world.clock.now() + std::chrono::hours(24 * 8));
    world.run(61);
    EXPECT_TRUE(tasks.bGrid->object().children().empty());
}

TEST_F(EventsTest, ALuckyDrawCountsTheStreak) {
    UserLuckyDrawInfo state;
    state.max_draw_count = 2, state.consecutive_day = 2, state.require_credit = 0;
    state.rewardList.resize(6);
    state.rewardSpriteNameList.assign(6, "icon_coin");
    auto& info = InfoController::GetInstance();
    info.setInstanceInfo(state);
    open("DrawDailyRewardLayer");
    shot("draw");
    EXPECT_EQ(world.text("priceLabel"), "FREE");
    auto parse = ActionDailyLuckyDraw("", 0).parse;
    Dict reply{{"today_draw_count", 1},
               {"next_requirement", {{"credit", 50}}},
               {"reward_index", 4},
               {"reward", {{"coin", 5}}},
               {"reward_asset", "icon_coin"}};
    EXPECT_EQ(parse(reply).original_require_credit, 0);
    auto after = info.getInstanceInfo<UserLuckyDrawInfo>();
    EXPECT_EQ(after->consecutive_day, 3);
    EXPECT_EQ(after->require_credit, 50);
    world.service<Templates>().create("UI_DailyRewardDrawer", UIRoot::GetInstance().scene());
    world.run(2);
    shot("drawer");
    EXPECT_EQ(UserDefaultZManager::GetInstance().Load<int>("drawerShowEventState", FileType::UserDefault), 2);
}

TEST(EventTime, InWords) {
    World world;
    for (auto [key, text] : {std::pair("remain", "Left"), {"day", "day"}, {"hour", "h"}, {"month", "month"}})
        world.service<TextStore>().set("en", fmt::format("[[common_{}]]", key), text);
    constexpr int day = 86400;
    for (auto [left, text] : {std::pair(0, ""),
                              {day - 1, "Left 23:59"},
                              {day, "Left 1 day 0:00 h"},
                              {2 * day + 3725, "Left 2 days 1:02 h"},
                              {30 * day, "Left 1 month"},
                              {60 * day, "Left 2 months"},
                              {365 * day, ""}})
        EXPECT_EQ(eventTimeText(left), text);
}

TEST_F(EventsTest, TheChestOpensOnceADay) {
    ResponseParserHelper::updateUserLoginBonusInfo(ask({{"i", {{"ub", List()}}}}).at("i").as_object());
    world.service<Templates>().create("UI_LoginBonus", UIRoot::GetInstance().scene()).setPosition({-400, 694, 0});
    world.run(1);
    shot("chest");
    int coin = User::current()->coin;
    EXPECT_TRUE(world.tap("claimBtn"));
    world.run(1.2);
    shot("chest-open");
    world.run(0.9);
    shot("chest-gift");
    EXPECT_EQ(User::current()->coin, coin + 300);
    world.run(6);
    shot("calendar");
    EXPECT_TRUE(world.shows("LoginBonusPopup/rewardBoxList[0]/getSprite"));
    EXPECT_FALSE(world.shows("LoginBonusPopup/rewardBoxList[1]/getSprite"));
    world.press(Key::Back);
    world.run(1);
    EXPECT_FALSE(world.shows("LoginBonusPopup"));
    EXPECT_EQ(world.text("UI_LoginBonus/timerLabel"), "20 h");
    world.tap("claimBtn");
    world.run(1);
    EXPECT_EQ(User::current()->coin, coin + 300);
}
} // namespace
