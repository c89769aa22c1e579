/*
 * Summons heroes in the running game, from the banner through the machine to the revealed hero,
 * and checks account, texts and popups on the way. Summon's helpers carry most tests: openAt()
 * chooses a tab, comes() waits until something shows and has stopped moving, skipToResult() taps
 * the machine through and meetAll() closes the popups of eleven heroes. Prices and waiting texts
 * are also checked by themselves, with tables of cases. The server's next replies are queued
 * before the tap that causes the request, so the order of these lines counts.
 */
#include "engine/sound/Sounds.h"
#include "game/features/summon/GachaLayer.h"
#include "game/features/summon/HeroSummonLayer.h"
#include "game/model/NotificationZManager.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

namespace {
struct Summon : PlayerTest {
    // The mandatory tutorial steps count as done; a test about the tutorial has to take them back.
    Summon() {
        give([](Account& account) { account.tutor_step = Tuto_Step::mandatory; });
    }
    static std::size_t heroes() { return UserHeroList::current()->size(); }
    // All times are returned and not just one, so that a doubled reminder shows as well as an
    // absent one.
    static std::vector<std::int64_t> callsForFree() { // when the player hears that one is free again
        std::vector<std::int64_t> times;
        for (auto& entry : NotificationZManager::GetInstance().pendingNotificationList)
            if (entry.receiveType == ReceiveType::Free_Summon) times.push_back(entry.time);
        return times;
    }
    // Gives up after 20 seconds of the world's time. The further 0.6 seconds pass in either case.
    bool comes(std::string_view path) { // and nothing moves any more
        bool there = world.runUntil([&] { return world.shows(path); }, 20);
        world.run(0.6);
        return there;
    }
    void openAt(int tab) {
        HeroSummonLayer::HeroSummonLayerInfo info;
        info.tabIdx = tab;
        open("HeroSummonLayer", info);
    }
    // The first tap sets the machine going, the second skips what it shows. If the machine doesn't
    // come, nothing is tapped, and the caller's next expectation has to notice.
    void skipToResult() { // two taps
        if (!comes("GachaLayer/finger")) return;
        world.tap("gachaButton");
        world.run(0.3);
        world.tap("gachaButton");
    }
    void meetAll() { // of eleven, each rare one by himself
        bool all = world.runUntil(
            [&] {
                // The condition itself does the work: whenever it is asked and a popup is open, it
                // presses Back. The popup is looked for again afterwards, because closing one hero
                // may bring the next.
                if (PopupZManager::getLatestPopup()) world.press(Key::Back);
                return world.shows("GachaLayer/gaChaChainButton") && !PopupZManager::getLatestPopup();
            },
            60);
        ASSERT_TRUE(all);
        world.run(1);
    }
};
} // namespace

TEST_F(Summon, OneIsFreeThenElevenAndElevenAgain) {
    openAt(0);
    shot("free");
    std::size_t before = heroes();
    int credit = User::current()->credit;
    EXPECT_EQ(world.text("heroSummonController/summonOneTimeBtn/amount"), "Free");
    world.tap("heroSummonController/summonOneTimeBtn");
    ASSERT_TRUE(comes("GachaLayer/finger"));
    shot("waits");
    world.tap("gachaButton");
    for (int i = 0; i < 9; ++i) {
        world.run(0.8);
        shot("reveal" + std::to_string(i));
    }
    ASSERT_TRUE(comes("HeroFirstTimeAppearPopup"));
    // comes() has left the popup open for about 0.6 seconds, and a tap so early must be ignored.
    // After some 3 seconds more the same tap is taken.
    world.tap("touchPanel");
    world.run(0.1);
    EXPECT_TRUE(world.shows("HeroFirstTimeAppearPopup")) << "too early";
    world.run(3);
    shot("hero");
    EXPECT_EQ(heroes(), before + 1);
    EXPECT_EQ(User::current()->credit, credit);
    // Read right after the free draw. The paid ones that follow must not move the reminder, which
    // is why the same list is expected again at the end.
    std::vector nextFree{SummonPrice::Purse::current().freeFrom};
    EXPECT_EQ(callsForFree(), nextFree);
    EXPECT_EQ(world.text("gaChaButton/amount"), "50");
    world.tap("touchPanel");
    ASSERT_TRUE(comes("HeroDetailPopup"));
    shot("detail");
    world.press(Key::Back);
    ASSERT_TRUE(comes("HeroSummonLayer"));
    shot("waiting");
    // Called directly, past the button and its question. The free draw is used up, so this one
    // costs credit, and the credit is read anew below.
    summonHeroes(LocalSettingData::current()->summonPromoDataList.find(1), false, AskFirst::No);
    skipToResult();
    ASSERT_TRUE(comes("returnButton"));
    world.tap("returnButton"); // he has seen enough
    ASSERT_TRUE(comes("HeroSummonLayer"));
    EXPECT_FALSE(PopupZManager::getLatestPopup());
    credit = User::current()->credit;
    // With b heroes at the start, the two single draws make b + 2, while before becomes b + 1.
    // Eleven more therefore give before + 12, and the next eleven before + 23.
    ++before;

    world.tap("heroSummonController/summon10Btn");
    ASSERT_TRUE(comes("HeroSummonPopup"));
    shot("question");
    world.tap("Right Button");
    skipToResult();
    for (int i = 0; i < 8; ++i) {
        world.run(0.8);
        shot("eleven" + std::to_string(i));
    }
    meetAll();
    shot("elevenAll");
    EXPECT_EQ(heroes(), before + 12);
    EXPECT_EQ(User::current()->credit, credit - 500);
    EXPECT_EQ(world.text("gaChaChainButton/amount"), "500");
    world.tap("gaChaChainButton");
    // This button asks no question, so the machine comes at once.
    skipToResult();
    meetAll();
    EXPECT_EQ(heroes(), before + 23);
    EXPECT_EQ(callsForFree(), nextFree);
    agree();
    world.tap("buttonPart/backBtn");
    ASSERT_TRUE(comes("HeroSummonLayer"));
}

TEST_F(Summon, WhatItCosts) {
    using Kind = SummonPrice::Kind;
    // Builds a stack that a player could own, with the item taken from the tables; a quantity of 0
    // is possible too.
    auto stack = [](int item, int quantity) {
        auto stack = std::make_shared<UserItem>();
        stack->item = LocalSettingData::current()->itemList.find(item);
        stack->qty = quantity;
        return stack;
    };
    constexpr int ticket = 9001, festivalTicket = 9002;
    // Doubled braces stand for single ones in a format string, so "12345": 2 becomes {"item":
    // {"12345": 2}}.
    auto items = [](const char* list) { return fmt::format(R"({{"item": {{{}}}}})", list); };
    struct Case {
        const char* what;
        int type;
        std::string one, eleven;
        UserItemList owned;
        // Seconds from now until the next free one; 0 means that it is free now.
        std::int64_t freeIn;
        Kind kind;
        int amount;
        Kind elevenKind;
        // In the first case an empty stack of tickets stands before one of 2, so the search must
        // not stop at the empty one. In the third the player has only festival tickets, which
        // don't pay for this banner. Where items are the price, the purse is empty: the price is
        // told whether or not he can pay it.
        int elevenAmount;
    } cases[] = {{"a ticket before the free one",
                  1,
                  R"({"credit": 50})",
                  R"({"credit": 500})",
                  {stack(ticket, 0), stack(ticket, 2)},
                  0,
                  Kind::Ticket,
                  1,
                  Kind::Credit,
                  500},
                 {"free from the very second",
                  1,
                  R"({"credit": 50})",
                  R"({"credit": 500})",
                  {},
                  0,
                  Kind::Free,
                  0,
                  Kind::Credit,
                  500},
                 {"a second earlier it isn't",
                  1,
                  R"({"credit": 50})",
                  R"({"credit": 500})",
                  {stack(festivalTicket, 3)},
                  1,
                  Kind::Credit,
                  50,
                  Kind::Credit,
                  500},
                 {"only the normal one is ever free",
                  3,
                  R"({"credit": 60})",
                  R"({"credit": 600})",
                  {stack(ticket, 2)},
                  0,
                  Kind::Credit,
                  60,
                  Kind::Credit,
                  600},
                 {"of two kinds of tickets the last counts; each button has its own price",
                  4,
                  items(R"("9001": 2, "9002": 3)"),
                  R"({"credit": 700})",
                  {},
                  0,
                  Kind::Items,
                  3,
                  Kind::Credit,
                  700},
                 {"no price for eleven", 3, R"({"credit": 60})", "{}", {}, 0, Kind::Credit, 60, Kind::None, 0},
                 {"a thing that nobody knows", 3, items(R"("12345": 2)"), "{}", {}, 0, Kind::None, 0, Kind::None, 0}};
    for (auto& [what, type, one, eleven, owned, freeIn, kind, amount, elevenKind, elevenAmount] : cases) {
        SCOPED_TRACE(what);
        SummonPromoData banner;
        banner.type = type;
        banner.requirementDict = boost::json::parse(one).as_object();
        // The price for eleven lies under the key "10", nested in "combo" and "requirement". An
        // empty requirement gives Kind::None.
        banner.extraDict = {{"combo", {{"10", {{"requirement", boost::json::parse(eleven)}}}}}};
        // The time now is 1000. With freeIn 0 the free one begins at 1000 and counts already; with
        // freeIn 1 it begins at 1001 and doesn't.
        SummonPrice::Purse purse{owned, 1000 + freeIn, 1000};
        auto single = SummonPrice::of(banner, false, purse), combo = SummonPrice::of(banner, true, purse);
        EXPECT_EQ(single.kind, kind);
        EXPECT_EQ(single.amount, amount);
        EXPECT_EQ(combo.kind, elevenKind);
        EXPECT_EQ(combo.amount, elevenAmount);
    }
}

TEST_F(Summon, HowLongUntilTheFreeOne) {
    constexpr int hour = 3600, day = 24 * hour;
    // Parts of a unit are cut off, not rounded: 3599 seconds are 59 mins, and 59 seconds are 0
    // min. From a day on, only days are told, and for 30 days there is no text.
    constexpr std::pair<int, const char*> cases[] = {{59, "Free in 0 min"},
                                                     {hour - 1, "Free in 59 mins"},
                                                     {hour, "Free in 1 h 0 min"},
                                                     {day - 1, "Free in 23 h 59 mins"},
                                                     {day, "Free in 1 d"},
                                                     {2 * day, "Free in 2 d"},
                                                     {30 * day, ""}};
    for (auto [seconds, text] : cases) EXPECT_EQ(HeroSummonController::waitingText(seconds), text);
    openAt(0);
    auto wait = LocalSettingData::current()->heroSummonFreeInterval;
    // Puts the last free draw so far back that 90 seconds of the interval remain. A second later
    // about 89 are left, which reads as 1 min.
    give([wait](Account& account) { account.hero_summon_free_ts = DateTimeHelper::getCurrentTimeStamp() - wait + 90; });
    world.run(1);
    EXPECT_EQ(world.text("waitingTimeLabel"), "Free in 1 min");
    EXPECT_EQ(world.text("heroSummonController/summonOneTimeBtn/amount"), "50");
    // The wait ends while the page is open; label and price have to change without its being
    // opened again.
    world.run(100);
    EXPECT_FALSE(world.shows("waiting"));
    EXPECT_EQ(world.text("heroSummonController/summonOneTimeBtn/amount"), "Free");
}

TEST_F(Summon, NothingPaidForIsLost) {
    constexpr struct {
        const char* what;
        int tab;
        const char* button;
        // Whether a question comes whose right button has to be tapped before anything is sent.
        bool asks;
    } deeds[] = {{"free", 0, "heroSummonController/summonOneTimeBtn", false},
                 {"for credit", 0, "heroSummonController/summon10Btn", true},
                 {"for tickets", 2, "heroSummonSpecialController/summonOneTimeBtn", true}};
    give([](Account& account) { account.items[9002] = 12; });
    for (auto& deed : deeds) {
        SCOPED_TRACE(deed.what);
        // Begins with opening the page, so that the deed can be done repeatedly, whatever the time
        // before left on the screen.
        everyMishap([&] {
            openAt(deed.tab);
            // On this tab a banner's card has to be opened before its summon button can be tapped.
            if (deed.tab == 2) world.tap("eventSummonGrid/UI_EventSummonNode");
            world.tap(deed.button);
            world.run(1);
            if (deed.asks) world.tap("Right Button");
            skipToResult();
            world.run(6);
        });
    }
}

TEST_F(Summon, TheTutorialsFirstDrawShowsOneThoughItsStepIsRefused) {
    // Takes back what the constructor gave. The restart lets the client begin with the account as
    // it is now.
    change([](Account& account) { account.tutor_step = Tuto_Step::Finished_BATTLE; });
    restart();
    openAt(0);
    world.tap("heroSummonController/summon10Btn");
    world.run(1);
    // The draw itself gets a normal reply; the tutorial step after it is refused, and so is its
    // repetition. None of these replies may be left over at the end.
    server->next({});
    for (int attempt = 0; attempt < 2; ++attempt) server->next({.errorCode = "2000"});
    world.tap("Right Button");
    skipToResult();
    ASSERT_TRUE(comes("HeroFirstTimeAppearPopup/returnButton"));
    EXPECT_FALSE(world.shows("gaChaButton") || world.shows("fbShareButton")) << "he is led on from here";
    EXPECT_EQ(server->calmDown(), 0u) << "the step was sent";
    agree();
}

TEST_F(Summon, TheMachineIsSilentOnceItIsSkippedOrGone) {
    // Asks for a clip that is being played now; an effect that exists but has stopped doesn't
    // count.
    auto sounds = [this](std::string_view name) {
        return std::ranges::any_of(world.service<Sounds>().effects(),
                                   [&](auto& sound) { return sound->playing() && sound->clip()->name == name; });
    };
    openAt(0);
    world.tap("heroSummonController/summonOneTimeBtn");
    ASSERT_TRUE(comes("GachaLayer/finger"));
    EXPECT_TRUE(sounds("sfx_013"));
    world.tap("gachaButton");
    // The first tap replaces the sound of the waiting machine by that of the running one, and the
    // second tap has to end this too.
    ASSERT_TRUE(world.runUntil([&] { return sounds("sfx_016"); }, 10));
    EXPECT_FALSE(sounds("sfx_013"));
    world.tap("gachaButton");
    EXPECT_FALSE(sounds("sfx_016"));
    ASSERT_TRUE(comes("HeroFirstTimeAppearPopup"));
    world.tap("gaChaButton");
    ASSERT_TRUE(comes("GachaLayer/finger"));
    EXPECT_TRUE(sounds("sfx_013"));
    // The layer isn't closed first, so its sound has to end with the objects of the scene.
    UIRoot::GetInstance().scene().destroy(); // another scene takes its place
    EXPECT_FALSE(sounds("sfx_013"));
}

TEST_F(Summon, WhoeverSummonsAgainSeesEachHero) {
    // Both limits are far away: the hundred further draws cost 50 each, 5,000 of the 100,000
    // credit, and need a hundred places.
    give([](Account& account) { account.hero_limit = 2000, account.credit = 100'000; });
    openAt(0);
    world.tap("heroSummonController/summonOneTimeBtn");
    for (int again = 0; again < 100; ++again) {
        SCOPED_TRACE(again);
        ASSERT_TRUE(comes("GachaLayer/finger"));
        // The hero whom the machine is about to show is counted already, so before + 1 is reached
        // by the draw at the end of this round.
        std::size_t before = heroes();
        world.tap("gachaButton");
        // The second tap follows sooner than in skipToResult(), and the hero must still be shown.
        world.run(0.1);
        world.tap("gachaButton");
        ASSERT_TRUE(world.runUntil([&] { return world.shows("HeroFirstTimeAppearPopup"); }, 10));
        world.run(0.6);
        world.tap("gaChaButton");
        ASSERT_TRUE(world.runUntil([&] { return heroes() == before + 1; }, 10));
    }
    agree();
}

TEST_F(Summon, WhoeverIsRefusedAnotherFindsTheBanners) {
    openAt(0);
    world.tap("heroSummonController/summonOneTimeBtn");
    skipToResult();
    ASSERT_TRUE(comes("HeroFirstTimeAppearPopup"));
    // Two refusals, one for the request and one for its repetition.
    for (int attempt = 0; attempt < 2; ++attempt) server->next({.errorCode = "100002"});
    world.tap("gaChaButton");
    ASSERT_TRUE(comes("GeneralPopup"));
    world.press(Key::Back);
    // Closing the message has to lead back to the banners, not to the machine, which has nothing
    // to show.
    EXPECT_TRUE(comes("HeroSummonLayer"));
    EXPECT_FALSE(world.shows("GachaLayer"));
    agree();
}

TEST_F(Summon, ABannerThatEndsIsToldOnce) {
    openAt(0);
    world.tap("tabs[2]"); // he stays there
    world.run(1);
    world.tap("eventSummonGrid/UI_EventSummonNode");
    world.run(1);
    shot("festival");
    auto banner =
        LayerController::GetInstance().GetLayer<HeroSummonLayer>()->heroSummonSpecialController->summonPromo();
    ASSERT_TRUE(banner);
    // Leaves the tab before the banner ends, so that coming back to it is the first way to meet
    // the end.
    world.tap("tabs[1]");
    later(std::chrono::hours(24 * 365 * 80));
    // The plus sign turns each lambda into a plain function pointer. Without it the two would have
    // different types, and the list none in common.
    for (auto meets : {+[](Summon& test, Banner) { test.world.tap("tabs[2]"); },
                       +[](Summon&, Banner banner) { summonHeroes(banner, true, AskFirst::No); }}) {
        meets(*this, banner);
        ASSERT_TRUE(comes("GeneralPopup"));
        world.press(Key::Back);
        // Time for a second message, which must not come.
        world.run(2);
        EXPECT_FALSE(PopupZManager::getLatestPopup());
        EXPECT_TRUE(world.shows("heroSummonSpecialController/lockContainer"));
    }
    shot("ended");
}

TEST_F(Summon, AFullHouseAndAnEmptyPurseComeFirst) {
    // Room for one hero more, and one credit less than eleven cost.
    give([](Account& account) {
        account.hero_limit = static_cast<int>(account.heroes.size()) + 1;
        account.credit = 499;
    });
    openAt(0);
    world.tap("heroSummonController/summon10Btn");
    world.run(1);
    world.tap("Right Button");
    world.run(1);
    EXPECT_EQ(User::current()->credit, 499);
    EXPECT_TRUE(PopupZManager::getLatestPopup()) << "credit is offered";
    answerPopups();
    give([](Account& account) { account.credit = 500; });
    world.tap("heroSummonController/summon10Btn"); // one place is free, so eleven may come
    world.run(1);
    world.tap("Right Button");
    skipToResult();
    meetAll();
    EXPECT_TRUE(callsForFree().empty()) << "it is free already";
    // Eleven came where one place was free, so the player is now ten above his limit. His credit
    // is 0 as well, but the full house has to be told first.
    world.tap("gaChaChainButton");
    ASSERT_TRUE(comes("HeroLimitPopup"));
    shot("full");
    agree();
}

TEST_F(Summon, ACardShowsNothingOfTheBannerBefore) {
    auto& card =
        PoolHelper::Spawn<UI_EventSummonNode>(PoolType::UI, "UI_EventSummonNode", &UIRoot::GetInstance().scene());
    auto pictured = LocalSettingData::current()->summonPromoDataList.find(3);
    // A copy, because the banner in the tables is shared. Without extras and an end it should show
    // nothing but its name.
    auto plain = std::make_shared<SummonPromoData>(*pictured);
    plain->extraDict.clear();
    plain->valid_to.reset();
    takeDownloads(boost::json::parse(*readWholeFile(PACKED_CONTENT "/manifest.json")).at("asset").as_array());
    // The four flags stand for picture, name, time and lock. One card is taken from a full banner
    // to a plain one, to none and back to the full one, so a part that init() doesn't set anew, on
    // or off, shows in the next step.
    const std::pair<Banner, std::array<bool, 4>> shown[] = {{pictured, {true, true, true, false}},
                                                            {plain, {false, true, false, false}},
                                                            {nullptr, {false, false, false, true}},
                                                            {pictured, {true, true, true, false}}};
    for (auto& [banner, parts] : shown) {
        card.init(banner);
        EXPECT_EQ((std::array{card.bannerContainer->activeSelf(), card.nameContainer->activeSelf(),
                              card.timeContainer->object().activeSelf(), card.lockContainer->activeSelf()}),
                  parts);
    }
}
