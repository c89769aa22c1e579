/*
 * Plays the task lists, events, lucky draws and login bonus through the client's own screens
 * against a server in the same process. Tests mostly put an account into the state they need, open
 * a layer, claim through its rows or buttons and run the world until answers and animations are
 * through. Then they compare what the player sees and owns with what the server says. Where the
 * account is changed behind the client's back, the client has to be told, by opening a layer that
 * asks or by feeding it a reply. The last tests check the rules for order, time and calendar.
 */
#include "engine/device/Reporting.h"
#include "engine/template/Templates.h"
#include "game/core/NumberText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/events/EventLayer.h"
#include "game/features/events/LoginBonusPopupController.h"
#include "game/features/events/LuckyDraw.h"
#include "game/features/events/TaskLists.h"
#include "game/features/events/UI_LoginBonus.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/model/UserItem.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "server/Rules.h"
#include "tests/PlayerTest.h"

#include <gtest/gtest.h>

namespace {
struct EventsTest : PlayerTest {
    // Sets the counts straight in the account instead of playing, 30 of each kind, so that the
    // tasks of a list opened afterwards can be claimed.
    void playALot() {
        change([](Account& account) {
            for (auto kind : {"win", "upgrade", "chest", "summon", "spend"}) account.done[kind] = 30;
        });
    }
    TaskListController& list(std::string_view path) { return *world.at(path).component<TaskListController>(); }
    // Clicks the row's button directly, without looking for it on the screen. A missing row
    // throws, so that the test fails with a message instead of following a null pointer.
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
    // Both gifts must arrive in full although their flights overlap: 5 credits from the first task
    // and 500 coins from the second.
    EXPECT_EQ(User::current()->credit, credit + 5);
    EXPECT_EQ(User::current()->coin, coin + 500);
    EXPECT_EQ(daily.rowOf(1)->entry().state(), ClaimEntry::State::Claimed);
    // The third task can still be claimed, so the mark stays until that one is taken too.
    EXPECT_TRUE(world.shows("dailyMissionRedIcon"));
    take("dailyMissionController", 3);
    world.run(2);
    EXPECT_FALSE(world.shows("dailyMissionRedIcon"));

    world.tap("tabs[1]");
    world.run(1);
    shot("achievements");
    // Leaving a tab empties its grid while the controller lives on, so a pointer to a row must not
    // be kept across a change of tabs.
    EXPECT_TRUE(daily.bGrid->object().children().empty());
    take("achievementController", 11);
    world.run(1.2);
    shot("achievements-slide");
    world.run(1);
    // The claimed step 11 makes room for the next of its kind, which must have a row once the
    // slide is over.
    EXPECT_TRUE(list("achievementController").rowOf(12));
    EXPECT_FALSE(LobbySceneController::GetInstance().countersHeld());
}

TEST_F(EventsTest, TwoMissionsEarnADailyGift) {
    for (int map_id : {1, 2}) {
        // The end of a game must name the id that its start was answered with, so the two requests
        // cannot be swapped.
        Dict started = ask({{"c", "g"}, {"a", "s"}, {"f", 0}, {"h", 1}, {"m", map_id}});
        ask({{"c", "g"}, {"a", "e"}, {"g", started.at("user_game_id")}, {"m", map_id}, {"w", 1}, {"l", 4}});
    }
    open("MissionLayer");
    EXPECT_TRUE(world.shows("dailyMissionRedIcon"));
    take("dailyMissionController", 1);
    world.run(2);
    EXPECT_FALSE(world.shows("dailyMissionRedIcon"));
}

TEST_F(EventsTest, ARefusedClaimCanBeTriedAgain) {
    playALot();
    open("MissionLayer");
    int credit = User::current()->credit;
    // A refused claim is sent a second time by itself, so it takes two errors to make it fail for
    // the player. The third request, from the click further down, is answered normally.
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
    // The body must bear being run again and again: it opens the layer anew and moves the clock
    // each time, and takes nothing over from the last run.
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

// Whatever the player claims, and wherever he looks meanwhile: the rows are those of a fresh list.
TEST_F(EventsTest, WhatWasClaimedStaysClaimed) {
    playALot();
    give(
        [](Account& account) { account.items = {{3001, 5}}, account.done["pay"] = 600, account.done["spend"] = 1200; });
    auto events = [] { return LayerController::GetInstance().GetLayer<EventLayer>(); };
    // Writes the tasks' state as one text, so that a single comparison covers number, order,
    // progress and claims, and a failure prints both sides.
    auto rows = [](const UserEventList& list) {
        std::string all;
        for (auto& event : list)
            for (auto& task : event.eventTaskList) {
                auto entry = task.entry(static_cast<EventType>(event.type));
                all += fmt::format("{}/{}: {} {} {}, ", event.id, entry.id, entry.progress, entry.done, entry.claimed);
            }
        return all;
    };
    open("EventLayer");
    // In the first round the player waits for the answer, in the second he is on another tab when
    // it comes. Each of the four tabs gets both.
    for (bool leaves : {false, true})
        for (std::size_t tab = 0; tab < 4; ++tab) {
            SCOPED_TRACE(fmt::format("tab {}, leaves: {}", tab, leaves));
            world.tap(fmt::format("tabs[{}]", tab));
            world.run(1);
            auto& page = *events()->pages[tab];
            // A page may begin with its banners; its tasks are there only after one is tapped.
            if (page.eventListContainer->activeSelf()) world.tap("UI_EventBannerNode");
            world.run(1);
            // Set right before the claim, so that the lost reply is the claim's and not that of a
            // request made while the tab opened.
            server->next({.loseReply = true});
            // The second round takes task 2 on the first two tabs and task 1 again on the others.
            // A trade costs two of item 3001, so the five given last for both rounds.
            take(fmt::format("pages[{}]/tasks", tab), leaves && tab < 2 ? 2 : 1);
            if (leaves) world.tap(fmt::format("tabs[{}]", (tab + 1) % 4)); // before the answer is there
            world.run(3);
            auto fresh = ServerConnection::GetInstance().ask(ActionGetEventList());
            // The answer takes frames to arrive, so the world has to run on until the request is
            // through; its value is read only then.
            world.runUntil([&] { return !fresh.running(); });
            auto known = fresh.value().result.value();
            // The server tells events of all types, the page holds those of one, so the others go
            // before the two are compared.
            std::erase_if(known, [&](auto& event) { return event.type != static_cast<int>(page.type); });
            EXPECT_EQ(rows(page.events), rows(known));
        }
}

TEST_F(EventsTest, WhoComesBackFindsHisEvent) {
    open("EventLayer");
    world.tap("tabs[3]");
    world.run(1);
    world.tap("UI_EventBannerNode");
    world.run(1);
    auto* events = LayerController::GetInstance().GetLayer<EventLayer>();
    int shown = events->pages[3]->shown();
    // Makes the comparisons below mean something: were nothing chosen, 0 would equal 0 after every
    // return.
    EXPECT_NE(shown, 0);
    open("MissionLayer");
    LobbySceneController::GetInstance().back();
    world.run(3);
    EXPECT_TRUE(events->tabs[3]->value());
    EXPECT_EQ(events->pages[3]->shown(), shown);
    EXPECT_TRUE(events->pages[3]->eventDetailContainer->activeSelf());

    EXPECT_TRUE(world.tap("EventLayer/receiveButton")); // "Go", and home from there
    world.run(2);
    LobbySceneController::GetInstance().home();
    world.run(2);
    open("EventLayer");
    // The way home may have closed the layer, so it is looked up again instead of using the
    // pointer from before.
    events = LayerController::GetInstance().GetLayer<EventLayer>();
    EXPECT_EQ(events->pages[3]->shown(), shown);
}

TEST_F(EventsTest, NewcomersHaveTasksUntilAllAreClaimed) {
    open("MissionLayer");
    shot("tasks-newcomer");
    EXPECT_TRUE(world.tap("tabs[3]"));
    world.run(1);
    shot("newcomer");
    change([](Account& account) {
        for (auto kind : {"win", "upgrade", "chest", "summon", "star"}) account.done[kind] = 30;
    });
    world.tap("tabs[0]");
    world.run(1);
    EXPECT_TRUE(world.shows("newbieMissionRedIcon"));
    world.tap("tabs[3]");
    world.run(1);
    for (int id = 31; id <= 36; ++id) {
        take("newbieMissionController", id);
        world.run(1);
    }
    world.run(2);
    EXPECT_FALSE(world.shows("newbieMissionRedIcon"));
    // Sent past the client and its lists, so the refusal is the server's own.
    EXPECT_EQ(ask({{"c", "a"}, {"a", "g"}, {"v", 31}}).at("suc"), 0) << "only once";
    agree();
    // Leaves the tasks and comes back, so that the layer has to choose its tabs anew: the
    // newcomers' tab was the last one open, but now it is gone and the daily list takes its place.
    open("EventLayer");
    LobbySceneController::GetInstance().back();
    world.run(3);
    EXPECT_FALSE(world.shows("tabs[3]"));
    EXPECT_TRUE(world.shows("dailyMissionController"));
    EXPECT_FALSE(world.shows("newbieMissionController"));
    shot("tasks-later");
}

TEST_F(EventsTest, ShardsAreTradedAsLongAsTheyLast) {
    change([](Account& account) { account.items = {{3001, 5}, {3002, 1}}; });
    // The account was changed on the server's side, so the client must get the new items before
    // the layer shows them.
    ResponseParserHelper::update(ask({{"i", {{"ui", List()}}}}).at("i").as_object());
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
    // Each of these trades costs two of item 3001: 5 - 2 - 2 leaves 1, too few for a third. The
    // other trade needs one 3001 and one 3002, so it can still be made once, which leaves 0 of
    // both.
    EXPECT_EQ(trades.rowOf(1)->entry().state(), ClaimEntry::State::Short);
    EXPECT_EQ(trades.rowOf(2)->entry().state(), ClaimEntry::State::Claimable); // takes one of each
    take("pages[2]/tasks", 2);
    world.run(2);
    EXPECT_EQ(trades.rowOf(2)->entry().state(), ClaimEntry::State::Short);
    EXPECT_EQ(world.text("pages[2]/typeLabel"), "You have 0");
}

TEST_F(EventsTest, NoGiftLiesUnderATradesButton) {
    auto& row = PoolHelper::Spawn<UI_ClaimNode>(PoolType::UI, "UI_CollectionEventNode", &UIRoot::GetInstance().scene());
    for (std::size_t needed : {1, 2}) {
        ClaimEntry entry;
        // Six kinds of gifts, more than the row has places for, so that it is forced to leave some
        // out.
        entry.reward =
            Reward(Dict{{"credit", 1}, {"coin", 1}, {"energy", 1}, {"power", 1}, {"exp", 1}, {"item", {{"1001", 1}}}});
        entry.needed.assign(needed, {LocalSettingData::current()->itemList.find(3001), 1});
        row.show(entry);
        auto button = areaBelow(row.receiveButton->object(), row.object());
        std::size_t shown = 0;
        for (auto& place : row.rewardIconContainerList)
            if (auto icon = areaBelow(*place, row.object(), false); icon && place->activeSelf()) {
                EXPECT_LE(icon->max.x, button->min.x);
                ++shown;
            }
        // Each needed item costs the gifts one place: four are shown beside one needed item, three
        // beside two.
        EXPECT_EQ(shown, 5 - needed);
    }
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
    // Jumps past the end of the event while its tasks are open, then runs a little over a minute,
    // so that whatever looks at the time once a minute has had its turn.
    world.clock.setDate(world.clock.now() + std::chrono::hours(24 * 8));
    world.run(61);
    EXPECT_TRUE(tasks.bGrid->object().children().empty());
    EXPECT_TRUE(world.shows("pages[3]/over"));
    shot("event-over");
}

TEST_F(EventsTest, BackFromAnEventThatHasEndedShowsTheOthers) {
    open("EventLayer");
    world.tap("tabs[3]");
    world.run(1);
    auto& page = *world.at("pages[3]").component<EventPage>();
    ASSERT_EQ(page.events.size(), 2u);
    world.tap("UI_EventBannerNode"); // of the first one
    world.run(1);
    // An end at 1 is long past, so the event is over without touching the clock.
    page.events[0].window.to = 1;
    // True means that the page went back to its banners itself, where the second event is left.
    // Once that has ended too there is nothing to go back to, and the page says false.
    EXPECT_TRUE(page.back());
    EXPECT_EQ(page.bannerLabel->text(), localised(page.events[1].name));
    page.events[1].window.to = 1;
    EXPECT_FALSE(page.back());
    EXPECT_FALSE(page.eventListContainer->activeSelf());
}

TEST_F(EventsTest, LuckyDrawsCostMoreAndMoreAndCountTheStreak) {
    struct Counting : Reporting {
        std::string told;
        void event(const std::string& category, const std::string& action, const std::string& label,
                   int value) override {
            told += fmt::format("{}, {}, {}, {}\n", category, action, label, value);
        }
    };
    // The world owns the object from the next line on; the plain pointer is kept to read what was
    // told, and is good as long as the world keeps the service.
    auto* reporting = new Counting;
    world.provide<Reporting>(std::unique_ptr<Reporting>(reporting));
    // The last draw was yesterday, on the second day in a row, so the first one today makes it the
    // third day, when gifts are doubled.
    change([](Account& account) { account.luckyDay = account.day.number - 1, account.luckyStreak = 2; });
    auto& info = InfoController::GetInstance();
    info.setInstanceInfo(UserLuckyDrawInfo(ask({{"i", {{"ul", List()}}}}).at("i").at("ul").as_object()));
    open("MissionLayer");
    open("DrawDailyRewardLayer");
    shot("draw");
    auto& die = world.at("luckyDice");
    // A copy, not a reference, or the comparison after the drag would hold the rotation against
    // itself.
    auto rests = die.rotation();
    world.drag("touchDetector", {300, 40});
    EXPECT_NE(die.rotation(), rests);
    shot("draw-spun");
    world.run(1);
    // The first draw of the day is free, the next cost 20 and 50. The doneButton leads to the next
    // draw and, after the third, out of the layer.
    for (auto* price : {"Free", "20", "50"}) {
        EXPECT_EQ(world.text("priceLabel"), price);
        int coin = User::current()->coin;
        EXPECT_TRUE(world.tap("drawButton"));
        world.run(1);
        if (world.shows("GeneralPopup")) world.tap("rightButton");
        // Four pictures 0.9 s apart and the 2.4 s below make 6 s, by which time the throw is over
        // and the gift is shown.
        for (int i = 0; i < 4; ++i) world.run(0.9), shot(fmt::format("throw-{}-{}", price, i));
        world.run(2.4);
        shot(fmt::format("drawn-{}", price));
        EXPECT_TRUE(world.shows("bonusSprite")) << "gifts count twice on the third day";
        if (world.shows("rewardLabel") && User::current()->coin != coin) {
            // The label names the gift before doubling: with 1,000 coins more on the account it
            // must read "x500". Gifts other than coins skip this check.
            EXPECT_EQ(world.text("rewardLabel"), "x" + grouped((User::current()->coin - coin) / 2));
            EXPECT_EQ((User::current()->coin - coin) % 1000, 0) << "twice 500, 2,000 or 5,000";
        }
        agree();
        EXPECT_TRUE(world.tap("doneButton"));
        world.run(1);
    }
    EXPECT_TRUE(world.shows("MissionLayer")); // the day's draws are over
    EXPECT_EQ(reporting->told, "Luck Draw, Luck Draw Day 3, unknown, 0\n"
                               "Luck Draw, Luck Draw Day 3, unknown, 20\n"
                               "Luck Draw, Luck Draw Day 3, unknown, 50\n");
    // The streak counts days, not draws: three draws on one day still leave it at 3.
    EXPECT_EQ(UserLuckyDrawInfo(ask({{"i", {{"ul", List()}}}}).at("i").at("ul").as_object()).consecutive_day, 3);

    world.service<Templates>().create("UI_DailyRewardDrawer", UIRoot::GetInstance().scene());
    world.run(2);
    shot("drawer");
    EXPECT_EQ(UserDefaultZManager::GetInstance().Load<int>("drawerShowEventState", FileType::UserDefault), 2);
}

// Adds the bookkeeping of the draws to the usual comparison of client and server, so that it is
// checked wherever agree is called.
struct LuckyThrows : EventsTest {
    void agree() override {
        EventsTest::agree();
        change([](Account& account) {
            // What has been spent in all after so many throws: nothing for none or the free first
            // one, then 20, then 20 + 50.
            constexpr int paid[] = {0, 0, 20, 70};
            int throws = account.since(account.day, "lucky_draw");
            EXPECT_EQ(account.since(account.day, "spend"), paid[throws]);
            EXPECT_EQ(account.luckyStreak, throws > 0 ? 1 : 0);
            // Zero while coins and credits are the 10,000 and 3,000 of the start less the price.
            // After two throws that gave 500 coins, 10,000 - 10,500 + 3,000 - 20 - 2,980 is -500.
            // Gifts of energy or power show in their own fields, so one of the three must differ
            // exactly if a throw was made.
            auto gifts = 10'000 - account.coin + 3000 - paid[throws] - account.credit;
            EXPECT_EQ(gifts != 0 || account.energy != 50 || account.power != 10, throws > 0);
        });
    }
};

TEST_F(LuckyThrows, CostOnceAndGiveOnceWhateverHappens) {
    everyMishap([this] {
        open("MissionLayer");
        open("DrawDailyRewardLayer");
        world.tap("drawButton");
        world.run(6);
        world.tap("doneButton");
        world.run(0.5);
        world.tap("drawButton");
        world.run(0.5);
        world.tap("GeneralPopup/rightButton");
        world.run(2); // the die still rolls
    });
}

TEST_F(EventsTest, AllListsStandInTheSameOrder) {
    struct {
        std::string_view list, section, id, done;
    } lists[] = {{"daily", "um", "mission_id", "completed"},
                 {"weekly", "uw", "mission_weekly_id", "completed"},
                 {"newbie", "ua", "achievement_id", "unlocked"},
                 {"achievements", "ua", "achievement_id", "unlocked"}};
    // One task for each case: 7 and 3 can be claimed, 5 is unfinished, 2 is claimed, 9 is
    // unfinished but leads somewhere. They stand out of order, so that sorting has something to
    // do.
    constexpr struct {
        int id, done, claimed;
        bool go;
    } tasks[] = {{7, 1, 0, false}, {3, 1, 0, true}, {5, 0, 0, false}, {2, 1, 1, false}, {9, 0, 0, true}};
    auto told = [](std::vector<ClaimEntry> entries) {
        // The state serves as index, so the names must stand in the order of its enumerators.
        constexpr std::string_view names[] = {"Claimable", "Short", "Go", "Unfinished", "Claimed"};
        std::string all;
        sortForClaiming(entries);
        for (auto& entry : entries) all += fmt::format("{} {}, ", entry.id, names[static_cast<int>(entry.state())]);
        return all;
    };
    // What can be claimed comes first and what was claimed last. Those between go by id alone: 5
    // before 9, although Go comes before Unfinished among the states. Task 3 has a way to go as
    // well, but being done counts for more.
    constexpr std::string_view expected = "3 Claimable, 7 Claimable, 5 Unfinished, 9 Go, 2 Claimed, ";
    Dict common{{"name", ""}, {"description", ""}, {"step", 5}, {"progress", 1.0}, {"reward", {{"coin", 1}}}};
    for (auto& [list, section, id, done] : lists) {
        List sources;
        for (auto& task : tasks) {
            Dict source = common;
            source[id] = task.id, source[done] = task.done, source["claimed"] = task.claimed;
            // The task lists carry the redirect as JSON text within "extra", the events below as a
            // plain entry of its own.
            source["extra"] = task.go ? R"({"incomplete_redirect": {"lobby": 1}})" : "";
            sources.push_back(std::move(source));
        }
        EXPECT_EQ(told(ActionGetTaskList(TaskList::find(list)).parse({{"i", {{section, sources}}}})), expected) << list;
    }
    for (auto type : {EventType::Collection, EventType::Payment, EventType::Mission, EventType::Spend}) {
        std::vector<ClaimEntry> entries;
        for (auto& task : tasks) {
            Dict source = common;
            // Events have both numbers and a flag: 5 of 5 steps when done, else 0. With a limit of
            // 1, a single claim uses the task up.
            source["progress"] = 5 * task.done, source["completed"] = task.done;
            source["claim_limit"] = 1, source["claim_count"] = task.claimed;
            if (task.go) source["incomplete_redirect"] = {{"lobby", 1}};
            entries.push_back(EventTaskData(source, 1, task.id).entry(type));
        }
        EXPECT_EQ(told(std::move(entries)), expected) << static_cast<int>(type);
    }
}

TEST(EventTime, InWords) {
    World world;
    // eventTimeText is handed no world, so it finds these words through the one living here.
    for (auto [key, text] : {std::pair("remain", "Left"), {"day", "day"}, {"hour", "h"}, {"month", "month"}})
        world.service<TextStore>().set("en", fmt::format("[[common_{}]]", key), text);
    constexpr int day = 86400;
    // Seconds are dropped: 3,725 are 1 hour, 2 minutes and 5 seconds, told as 1:02. Below a day
    // there is no unit, from 30 days on only months of 30 days are told, and a whole year gives no
    // text, just like 0.
    for (auto [left, text] : {std::pair(0, ""),
                              {day - 1, "Left 23:59"},
                              {day, "Left 1 day 0:00 h"},
                              {2 * day + 3725, "Left 2 days 1:02 h"},
                              {30 * day, "Left 1 month"},
                              {60 * day, "Left 2 months"},
                              {365 * day, ""}})
        EXPECT_EQ(eventTimeText(left), text);
}

TEST_F(EventsTest, WeeksBeginOnMondayAtMidnight) {              // in the game's time zone, 8 hours ahead
    constexpr std::int64_t hour = 3600, monday = 1'767'542'400; // 5 January 2026
    // The Monday before, Saturday at 18:00 and the last second of Sunday all lead to the same
    // Monday.
    for (std::int64_t time : {monday - 7 * 24 * hour, monday - 30 * hour, monday - 1})
        EXPECT_EQ(Rules::nextWeek(time), monday) << time;
    // The result always lies after the given time: Monday's first second already belongs to the
    // new week and leads to the next one.
    EXPECT_EQ(Rules::nextWeek(monday), monday + 7 * 24 * hour);
}

TEST_F(EventsTest, WhoHasAllPlacesGetsCoinsAsTheCalendarShows) {
    auto settings = LocalSettingData::current();
    int heroes = settings->maxHeroLimit, friends = settings->maxFriendLimit;
    struct {
        int day, hero_limit, friend_limit;
        Dict gift;
    } cases[] = {{28, heroes, 20, {{"coin", 1000}}},
                 {28, heroes - 5, 20, {{"hero_limit", 5}}},
                 {33, 50, friends, {{"coin", 1000}}},
                 {33, heroes, friends - 5, {{"friend_limit", 5}}}};
    for (auto& [day, hero_limit, friend_limit, gift] : cases) {
        change([&](Account& account) {
            // The day before was the last one claimed, and long ago, so exactly this day is due.
            account.last_bonus_id = day - 1, account.last_bonus_ts = 0;
            account.hero_limit = hero_limit, account.friend_limit = friend_limit;
        });
        ResponseParserHelper::update(ask({{"i", {{"us", List()}}}}).at("i").as_object());
        // Client and server work out the gift separately: five places while there is room below
        // the limit, 1,000 coins at the limit. The calendar is read first, because the claim
        // itself changes the account.
        EXPECT_EQ(loginBonusDay(day)->reward.rewardDict, gift);
        EXPECT_EQ(ask({{"c", "u"}, {"a", "g"}}).at("reward").at("reward"), gift);
    }
    // The calendar may get shorter than a player has come.
    change([](Account& account) { account.last_bonus_id = 77, account.last_bonus_ts = 0; });
    UserLoginBonusInfo bonus;
    bonus.last_claim_id = 77;
    // Day 77 lies beyond the calendar, so both sides must begin again at day 1 instead of looking
    // for a day 78.
    EXPECT_EQ(bonus.nextClaimId(), 1);
    EXPECT_EQ(ask({{"c", "u"}, {"a", "g"}, {"i", {{"ub", List()}}}}).at("i").at("ub").at("last_claim_id"), 1);
}

TEST_F(EventsTest, TheChestOpensOnceADay) {
    ResponseParserHelper::update(ask({{"i", {{"ub", List()}}}}).at("i").as_object());
    world.service<Templates>().create("UI_LoginBonus", UIRoot::GetInstance().scene()).setPosition({-400, 694, 0});
    world.run(1);
    shot("chest");
    int coin = User::current()->coin;
    EXPECT_TRUE(world.tap("claimBtn"));
    world.run(1.2);
    shot("chest-open");
    world.run(0.9);
    shot("chest-gift");
    // Read 2.1 s after the tap, when the gift is out of the chest; the calendar opens later.
    EXPECT_EQ(User::current()->coin, coin + 300);
    world.run(6);
    shot("calendar");
    EXPECT_TRUE(world.shows("LoginBonusPopup/rewardBoxList[0]/getSprite"));
    EXPECT_FALSE(world.shows("LoginBonusPopup/rewardBoxList[1]/getSprite"));
    world.press(Key::Back);
    world.run(1);
    EXPECT_FALSE(world.shows("LoginBonusPopup"));
    // About 9 s of the ten minutes have passed since the tap, so the timer begins with nine
    // minutes.
    EXPECT_TRUE(world.text("UI_LoginBonus/timerLabel").starts_with("09:")) << "the second comes after ten minutes";
    // The chest is not due yet, so this tap must bring nothing and the coins stay as they were.
    world.tap("claimBtn");
    world.run(1);
    EXPECT_EQ(User::current()->coin, coin + 300);
}
} // namespace
