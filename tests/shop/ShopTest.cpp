/*
 * Plays through the shop as a player does, with taps on pages and popups, and then reads crystals,
 * coins, labels and counters. Some tests change the account on the server after the client has
 * loaded its lists, so that the two disagree; others move the clock or cut the connection. Pages
 * and popups take time to come and go, so the world has to run between a tap and the next one.
 */
#include "engine/device/RewardedVideo.h"
#include "engine/template/Templates.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/shop/AdHelper.h"
#include "game/features/shop/LevelUpPackageZManager.h"
#include "game/features/shop/ProductInfoPopupController.h"
#include "game/features/shop/Shop2Layer.h"
#include "game/features/shop/SpecialOfferPopupController.h"
#include "game/features/shop/UI_ShopProductBaseNode.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/AccountRequests.h"
#include "game/model/User.h"
#include "game/purchases/CrystalPopup.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/purchases/StoreFixture.h"

#include <boost/json/serialize.hpp>

namespace {
// shop is null until openShop has run and belongs to the layer that was open then, so after a
// restart openShop must run again before shop is used.
struct Shop : StoreTest {
    Shop2Layer* shop = nullptr;
    void openShop() {
        open("Shop2Layer");
        shop = LayerController::GetInstance().GetLayer<Shop2Layer>();
        // A large banner on the first page is the sign that the products have come; the tests look
        // for cells right after this.
        world.runUntil([&] { return world.shows("shopFeatureAnController/ShopLargeProduct"); }, 5);
        world.run(0.5);
    }
    // The tabs by position: 0 featured, 1 crystals, 2 heroes, 3 packages, 4 supplies, 5 stones.
    void openTab(const std::string& tab) {
        world.tap(tab);
        world.run(1);
    }
    // The wait may end without the button, so the result is that of the tap. Callers check it
    // where the popup must come and ignore it where it may stay away.
    bool answer(const std::string& button) { // of whatever is open
        world.runUntil([&] { return world.shows(button); }, 5);
        world.run(0.3);
        return world.tap(button);
    }
};
} // namespace

TEST_F(Shop, ThePlayerBuysOneOfEachKind) {
    openShop();
    shot("featured");
    // The banner is found by its product, not by its path, because its place depends on how the
    // rows are filled.
    for (auto* banner : shop->object().componentsBelow<UI_ShopProductBaseNode>())
        if (banner->product && banner->product->product_ID == "20") banner->productBtn->clicks(); // newcomer's basket
    world.run(1);
    shot("inside");
    // Taken before the first purchase; both checks below count from here, 10 crystals from the
    // basket and then 120 more.
    int before = credit();
    EXPECT_TRUE(answer("ProductInfoPopup/rightButton"));
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));
    EXPECT_EQ(credit(), before + 10);
    world.run(1);
    shot("featuredAfter");

    openTab("tabs[1]");
    shot("crystals");
    world.tap("buyZephraAndroidController/UI_ShopItemListNode/productBtn");
    world.run(1);
    shot("thanks");
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));
    world.run(1);
    EXPECT_EQ(credit(), before + 10 + 120) << "the first ones are doubled";
    EXPECT_TRUE(world.text("buyZephraAndroidController/mycardNameLabel").ends_with(" ($0.99)")) << "sold out";
    shot("crystalsAfter");

    openTab("tabs[2]");
    shot("heroes");
    world.tap("shopProductController/ShopSmallProduct/productBtn");
    EXPECT_TRUE(answer("GeneralPopup/confirmPanel/rightButton"));
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));

    world.run(1);
    openTab("tabs[3]");
    shot("packages");
    openTab("tabs[4]");
    shot("supplies");
    // With so little energy left there is room to buy some, and the question with its price can be
    // read.
    give([](Account& account) { account.energy = 3; });
    world.tap("shopEtcController/ShopLargeProduct/productBtn");
    world.run(0.5);
    shot("question");
    EXPECT_EQ(world.text("GeneralPopup/textDesc"), "50 energy for 10 crystals?");
    // The left button leaves the question without a purchase, which the count at the end relies
    // on.
    world.tap("GeneralPopup/leftButton");
    world.run(1);
    openTab("tabs[5]");
    shot("stones");
    world.tap("shopStoneController/ShopSmallProduct/productBtn");
    EXPECT_TRUE(answer("GeneralPopup/confirmPanel/rightButton"));
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));
    // The four are the basket, the crystals, the hero and the stone; the energy that was only
    // asked about doesn't count.
    EXPECT_EQ(SpecialOfferZManager::GetInstance().stats("purchaseCount"), 4);
}

TEST_F(Shop, WhoeverComesWithAPurchaseIsPresented) {
    openShop();
    openTab("tabs[3]");
    // cellOf finds nothing for a product that isn't on the page, so the tab has to be open and
    // filled before this.
    shop->shopPackageController->cellOf("storm_chest")->productBtn->clicks();
    world.run(1);
    shot("chestInside");
    EXPECT_TRUE(answer("ProductInfoPopup/rightButton"));
    world.run(1);
    shot("chestThanks");
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));
    world.run(1);
    // The hero is presented only after the thanks have been closed, hence the answer and the run
    // before this check.
    EXPECT_TRUE(world.shows("HeroFirstTimeAppearPopup"));
}

TEST_F(Shop, WhoLacksCrystalsIsLedToThem) {
    // 5 crystals are too few even for the energy, which costs 10.
    give([](Account& account) { account.credit = 5, account.energy = 3; });
    openShop();
    openTab("tabs[3]");
    world.tap("shopPackageController/ShopLargeProduct/productBtn");
    world.run(1);
    shot("lacking");
    EXPECT_TRUE(world.tap("ProductInfoPopup/crystalsButton"));
    world.run(1);
    EXPECT_TRUE(shop->tabs[1]->value());
    // Leaves the crystals' tab again; otherwise the last check would hold without the second tap
    // having led anywhere.
    openTab("tabs[4]");
    world.tap("shopEtcController/ShopLargeProduct/productBtn"); // energy
    EXPECT_TRUE(answer("GeneralPopup/rightButton"));
    world.run(1);
    EXPECT_TRUE(shop->tabs[1]->value());
}

TEST_F(Shop, WhatIsSoldOutOnOneTabIsSoldOutOnTheOther) {
    openShop();
    // The page was filled before this, so it still offers the basket and its popup still opens;
    // only the purchase can find out.
    change([](Account& account) { account.done["product_20"] = 1; }); // bought on another tab
    // Looked up anew each time, because the page may replace its cells when it learns of the sale.
    auto basket = [this] { return shop->shopFeatureAnController->cellOf("20"); };
    basket()->productBtn->clicks();
    EXPECT_TRUE(answer("ProductInfoPopup/rightButton"));
    world.run(3);
    world.tap("GeneralPopup/okButton");
    world.run(1);
    // Either is right: the banner has gone from the page, or it stays and is covered as sold out.
    EXPECT_TRUE(!basket() || basket()->soldOut->active());
}

TEST_F(Shop, WhatIsSoldOutTodayIsSoldAgainTomorrow) {
    // Done before the shop opens, so the first list already says that today's purchase is used up.
    change([](Account& account) { account.done["product_21"] = 1; });
    openShop();
    auto offered = [this] {
        auto* cell = shop->shopFeatureAnController->cellOf("21");
        return cell && !cell->soldOut->active();
    };
    EXPECT_FALSE(offered());
    // The steps add up: one hour later it is still the same day of the game, and 24 hours after
    // that it is the next one.
    for (auto time : {std::chrono::hours(1), std::chrono::hours(24)}) {
        // Another tab is opened before the clock moves, so that going back to the first one shows
        // its page anew.
        openTab("tabs[4]");
        later(time);
        openTab("tabs[0]");
        EXPECT_EQ(offered(), time >= std::chrono::hours(24));
    }
}

// Whichever way sells it first, the others don't: one payment while it runs.
TEST_F(Shop, ASubscriptionThatRunsIsntSoldAgain) {
    constexpr auto moon = "moon_crystals";
    // Counts how often the store is asked for money, not what the account receives; a second
    // request would already be one too many.
    int paid = 0;
    auto pay = [&paid](StoreProduct) -> Returning<bool> {
        ++paid;
        co_return true;
    };
    // Kept from before the first purchase, so "by hand" tries to buy with a product that knows
    // nothing of the running subscription.
    std::shared_ptr<const ShopPaymentProduct> known; // from a list that may be out of date
    // Unlike answer, this expects nothing: once the subscription runs, a way may end before its
    // button appears, and that is a good result.
    auto press = [this](const char* button) {        // if it is there
        bool shown = world.runUntil([&] { return world.shows(button); }, 2);
        world.run(0.3);
        return shown && world.tap(button);
    };
    auto buyOn = [&](const char* tab, const ShopPage& page) {
        openTab(tab);
        // The page may have dropped the cell or still have it; both must end without a second
        // payment.
        if (auto* cell = page.cellOf(moon)) cell->productBtn->clicks();
        press("ProductInfoPopup/rightButton");
    };
    // Each way reads shop and known when it is called, not here, since every round below sets them
    // again.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"packages", [&] { buyOn("tabs[3]", *shop->shopPackageController); }},
        {"featured", [&] { buyOn("tabs[0]", *shop->shopFeatureAnController); }},
        {"offer",
         [&] {
             auto& offers = SpecialOfferZManager::GetInstance();
             // The counters are set by hand on each call, so that earlier purchases in the round
             // don't keep the offer from showing.
             offers.setStats("purchaseCount", 0);
             offers.setStats("dailyShoppingCount", 5);
             offers.show(SpecialOfferType::Shopping);
             if (press("SpecialOfferPopup/centerButton")) press("ProductInfoPopup/rightButton");
         }},
        {"by hand", [&] { PurchaseZManager::GetInstance().buyPaymentProduct(known); }},
    };
    // Every way is once the first, and then all four are tried, the first one included: 16 pairs
    // in all, each with a single payment.
    for (auto& [first, buyFirst] : ways) {
        restart();
        openStore();
        store->ask = pay;
        openShop();
        SpecialOfferZManager::GetInstance().updateSpecialOffers();
        // Fetched before buyFirst, so that it shows the product as it was when nothing ran yet.
        known = payment(moon);
        paid = 0;
        buyFirst();
        world.run(2);
        EXPECT_EQ(paid, 1) << first;
        // Whatever popups are left would cover the buttons that the next way needs.
        answerPopups();
        for (auto& [second, buyAgain] : ways) {
            buyAgain();
            world.run(2);
            answerPopups();
            EXPECT_EQ(paid, 1) << first << ", then " << second;
        }
        // Lets the subscription run out; otherwise the first purchase of the next round would be
        // refused and paid would stay 0.
        later(std::chrono::days(31));
    }
}

TEST_F(Shop, DoubleFindsCountTwiceAndOnce) {
    // Plays one battle straight through the server, without the client's screens. The end must
    // name the user_game_id that the start gave out, and each call reports the same finds, so that
    // only the running products change the reward.
    auto win = [this] {
        Dict started = ask({{"c", "g"}, {"a", "s"}, {"f", 0}, {"h", 1}, {"m", 1}});
        Dict ended = ask({{"c", "g"},
                          {"a", "e"},
                          {"g", started.at("user_game_id")},
                          {"m", 1},
                          {"w", 1},
                          {"l", 4},
                          {"r", {{"coin", 30}, {"exp", 5}, {"item", {{"1001", 2}}}}}});
        Dict reward = ended.at("reward").at("reward").as_object();
        reward.erase("hero_active_skill_exp"); // what the team has learned
        return reward;
    };
    // Gives 1 if the server sold the product and 0 if it refused.
    auto buy = [this](int product) {
        return ask({{"c", "b"}, {"a", "b"}, {"p", product}, {"q", 1}}).at("suc").to_number<int>();
    };
    EXPECT_EQ(win(), Dict({{"coin", 30}, {"exp", 5}, {"item", {{"1001", 2}}}}));
    EXPECT_EQ(buy(25), 1);
    EXPECT_EQ(buy(25), 0) << "it still runs";
    EXPECT_EQ(buy(26), 1);
    // Coins go from 30 to 60 and the item from 2 to 4, while the experience stays 5. Two products
    // run at once here, and still nothing is counted four times.
    const Dict twice{{"coin", 60}, {"exp", 5}, {"item", {{"1001", 4}}}};
    EXPECT_EQ(win(), twice);
    later(std::chrono::hours(25));
    EXPECT_EQ(win(), twice);
    // After 25 hours the first product can be bought again, though the doubling still goes on; the
    // new time is added to what is left.
    EXPECT_EQ(buy(25), 1);
    // That makes 97 hours since the first purchase, within the 120 of five days; the next step
    // makes 121, and the finds count once again.
    later(std::chrono::hours(24 * 3));
    EXPECT_EQ(win(), twice) << "five days were paid for";
    later(std::chrono::hours(24));
    EXPECT_EQ(win().at("coin"), 30);
}

TEST_F(Shop, AnOfferComesAndGoesWithOneTap) {
    auto& offers = SpecialOfferZManager::GetInstance();
    offers.updateSpecialOffers();
    world.run(1);
    // Reports whether the offer showed after so many lost battles. It checks on the way that the
    // coroutine ends in both cases, at once without an offer or after the popup has been closed.
    auto comes = [&](int losses) {
        offers.setStats("battleGameOverCount", losses);
        auto run = world.start(offers.showSpecialOfferPopupCoroutine(SpecialOfferType::GameOver));
        // Without the first condition this would wait in vain whenever no offer comes.
        world.runUntil([&] { return !run.running() || world.shows("SpecialOfferPopup"); });
        world.run(0.5);
        bool shown = world.shows("SpecialOfferPopup");
        if (shown) {
            EXPECT_TRUE(offers.isShowingOffer());
            shot("offer");
            EXPECT_TRUE(world.tap("SpecialOfferPopup/laterButton"));
            world.run(1);
        }
        EXPECT_FALSE(run.running()) << "whoever waits goes on";
        return shown;
    };
    // None after 0 or 2 losses, one after 3 and again after 6, so having put it off once doesn't
    // silence it.
    EXPECT_FALSE(comes(0));
    EXPECT_FALSE(comes(2));
    EXPECT_TRUE(comes(3));
    EXPECT_TRUE(comes(6));

    offers.setStats("dailyShoppingCount", 5);
    offers.show(SpecialOfferType::Shopping);
    world.run(1);
    shot("offerWhileShopping");
    EXPECT_TRUE(world.tap("SpecialOfferPopup/closeButton"));
    world.run(1);

    // Without a connection nobody waits for ever.
    disconnect();
    // This update can't reach the server, so the offer has to come from the list loaded at the
    // start, and the coroutine must still end.
    offers.updateSpecialOffers();
    EXPECT_TRUE(comes(3)) << "what was known";
}

TEST_F(Shop, ALevelOpensPackagesForSomeTime) {
    auto& packages = LevelUpPackageZManager::GetInstance();
    // Waits for the whole request, because the list of packages is read right after it.
    auto fetch = [&] {
        auto asking = world.start(packages.getShopProduct());
        world.runUntil([&] { return !asking.running(); });
    };
    fetch();
    EXPECT_FALSE(packages.isPackageAvailable());
    // Only the server knows the new level until fetch asks again; level 5 then opens two packages.
    change([](Account& account) { account.level = 5; });
    fetch();
    EXPECT_EQ(packages.availProductList().size(), 2u);
    packages.openPopup();
    world.run(1);
    shot("levelPackages");
    // The one for money goes to the store at once, while the second, below, asks for a
    // confirmation first.
    EXPECT_TRUE(world.tap("LevelUpPackagePopup/buyButton")); // the one of level 3, for money
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));
    world.run(3);
    // The popup stays open with the other package, so the same button now sells that one.
    EXPECT_EQ(packages.availProductList().size(), 1u);
    shot("levelPackagesAfter");
    world.tap("LevelUpPackagePopup/buyButton");
    EXPECT_TRUE(answer("GeneralPopup/confirmPanel/rightButton"));
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));
    world.run(1);
    EXPECT_FALSE(packages.isPackageAvailable());
    EXPECT_FALSE(world.shows("LevelUpPackagePopup")) << "nothing is left to sell";
}

TEST_F(Shop, APackageThatWasBoughtElsewhereIsOfferedNoLonger) {
    change([](Account& account) { account.level = 5; });
    auto& packages = LevelUpPackageZManager::GetInstance();
    auto asking = world.start(packages.getShopProduct());
    world.runUntil([&] { return !asking.running(); });
    // Both have to be known before one of them is marked as bought, or the client would have
    // nothing outdated to offer.
    ASSERT_EQ(packages.availProductList().size(), 2u);
    change([](Account& account) { account.done["payment_14"] = 1; });
    packages.openPopup();
    world.run(1);
    EXPECT_TRUE(world.tap("LevelUpPackagePopup/buyButton"));
    // The purchase is refused with a plain message instead of thanks, and then the package leaves
    // the list.
    EXPECT_TRUE(answer("GeneralPopup/okButton"));
    world.run(1);
    EXPECT_EQ(packages.availProductList().size(), 1u);
}

TEST_F(Shop, TheHomePointsAtTheFirstPackageUntilItIsTapped) {
    change([](Account& account) { account.level = 5; });
    // The level was changed on the server, so the client's own user has to be loaded again before
    // the home looks at it.
    auto knowing = ServerConnection::GetInstance().ask(ActionGetUserInfo());
    world.runUntil([&] { return !knowing.running(); });
    auto& packages = LevelUpPackageZManager::GetInstance();
    auto fetching = world.start(packages.getShopProduct());
    world.runUntil([&] { return !fetching.running(); });
    // The ids in the order of the list, each followed by a bar: packages 7 and 8 would give
    // "7|8|". With this saved, checkOnce goes on to the pointer instead of opening the dialog.
    std::string told; // their dialog has been shown
    for (auto& package : packages.availProductList()) told += package->product_ID + "|";
    UserDefaultZManager::GetInstance().Save(told, "LevelPackageDialog", FileType::UserDefault);

    world.service<Templates>().create("UI_LevelPackage", UIRoot::GetInstance().object());
    auto home = world.start(packages.checkOnce());
    world.run(2);
    EXPECT_TRUE(world.shows("Guide/pointer"));
    // checkOnce stays at the pointer until the button is tapped; whatever waits for it is held up
    // that long.
    EXPECT_TRUE(home.running());
    EXPECT_TRUE(world.tap("UI_LevelPackage/button"));
    world.run(1);
    EXPECT_TRUE(world.shows("LevelUpPackagePopup"));
    EXPECT_FALSE(world.shows("Guide/pointer"));
    EXPECT_FALSE(home.running()) << "what else the home has to show comes next";
}

TEST_F(Shop, ABannerSaysWhyItCannotBeHad) {
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // Doubled braces are how fmt writes single ones, so a key k with 5 gives {"k":5}.
    auto extra = [](const char* key, std::int64_t end) { return fmt::format(R"({{"{}":{}}})", key, end); };
    std::string subscription = fmt::format(R"({{"subscription":{{"day":30}},"subscription_end_ts":{}}})", now + 99);
    // The order of reasons shows in the second case: its limit is reached and its subscription
    // runs, and "Sold out" wins. An end of 0 means no end at all, though 0 lies before now.
    struct Case {
        Dict source;
        const char* reason;
    } cases[] = {
        {{}, ""},
        {{{"purchase_limit_overall", 1}, {"purchase_count_overall", 1}, {"extra", subscription}}, "Sold out"},
        {{{"purchase_limit_daily", 1}, {"purchase_count_daily", 1}}, "Again tomorrow"},
        {{{"purchase_limit_weekly", 2}, {"purchase_count_weekly", 2}}, "Sold out"},
        {{{"extra", subscription}}, "Runs already"},
        {{{"extra", extra("since_create_end_ts", now - 1)}}, "This offer is over"},
        {{{"extra", extra("since_create_end_ts", 0)}}, ""},
        {{{"extra", extra("since_lv_up_end_ts", now - 1)}}, "This offer is over"},
    };
    // One banner serves all cases, as pooled ones do, so each show must also clear what the last
    // one left: the end of 0 follows an offer that is over and has to come out uncovered.
    auto& banner =
        PoolHelper::Spawn<UI_ShopProductBaseNode>(PoolType::UI, "ShopLargeProduct", &UIRoot::GetInstance().object());
    for (auto& c : cases) {
        Dict source{
            {"payment_product_id", 1}, {"payment_store_id", 2}, {"product_id", "x"}, {"product_type", 2}, {"type", 2}};
        // The fields of the case are laid over a product that could be bought, so each reason
        // comes from them alone.
        for (auto& [key, value] : c.source) source[key] = value;
        banner.show(std::make_shared<const ShopPaymentProduct>(source));
        EXPECT_EQ(banner.soldOut->active() ? banner.reasonLabel->text() : "", c.reason)
            << boost::json::serialize(source);
    }
}

TEST_F(Shop, TheShortListLeadsOn) {
    open("ShopLayer");
    shot("list");
    EXPECT_TRUE(world.tap("shopGrid/UI_ShopListNode/button"));
    world.run(2);
    shot("crystalScreen");
    EXPECT_TRUE(world.shows("BuyZephraAnLayer/UI_ShopItemListNode"));
    open("BuyGiftPackLayer");
    world.run(1);
    shot("presents");
    // Both sums below count from here: the present costs 90, and the swap then brings 5 back,
    // which leaves 85 less.
    int before = credit();
    EXPECT_TRUE(world.tap("BuyGiftPackLayer/ShopLargeProduct/productBtn"));
    EXPECT_TRUE(answer("GeneralPopup/confirmPanel/rightButton"));
    EXPECT_TRUE(answer("GeneralImagePopup/okButton"));
    EXPECT_EQ(credit(), before - 90);
    world.run(1);
    // Given only now, so that exactly one ticket is there to be used up by the swap.
    give([](Account& account) { account.items[9003] = 1; });
    for (auto* banner : world.at("BuyGiftPackLayer").componentsBelow<UI_ShopProductBaseNode>())
        if (banner->product && banner->product->product_ID == "61") banner->productBtn->clicks();
    EXPECT_TRUE(answer("GeneralImagePopup/okButton")) << "Pip swaps a ticket at the first tap";
    EXPECT_EQ(credit(), before - 85);
    change([](Account& account) { EXPECT_EQ(account.items[9003], 0); });
}

namespace {
// Plays the part of the video network: it is ready at once, has an offer for every request and
// ends each video as the test has set in end. Both coroutines wait a frame, so callers must cope
// with an answer that isn't there immediately.
struct Network final : RewardedVideo {
    End end = End::Finished;
    bool ready() const override { return true; }
    Returning<Offer> request(std::map<std::string, std::string>) override {
        co_await nextFrame();
        co_return Offer::Available;
    }
    Returning<End> show() override {
        co_await nextFrame();
        co_return end;
    }
};
} // namespace

TEST_F(Shop, AVideoWatchedToItsEndBringsItsGift) {
    // The world takes over the network; the reference stays so that the test can choose how the
    // next video ends.
    auto& network = static_cast<Network&>(world.provide<RewardedVideo>(std::make_unique<Network>()));
    auto& ads = AdHelper::GetInstance();
    world.start(ads.requestNewTransaction("1", "1"));
    world.run(1);
    int before = User::current()->coin;
    // Skipped goes first because it must leave everything as it was: no coins and the same
    // transaction, which the finished one then uses up for 300 coins and a new one.
    for (auto end : {RewardedVideo::End::Skipped, RewardedVideo::End::Finished}) {
        auto* offered = ads.getTransaction("1", "1");
        ASSERT_TRUE(offered);
        // Copied, since the transaction behind offered may be replaced while the video is shown.
        std::string transaction = offered->id;
        network.end = end;
        Awaited showing(ads.showAd("1", "1"));
        world.runUntil([&] { return !showing.running(); });
        bool watched = end == RewardedVideo::End::Finished;
        EXPECT_EQ(showing.value(), end);
        EXPECT_EQ(User::current()->coin, before + (watched ? 300 : 0));
        EXPECT_EQ(ads.getTransaction("1", "1")->id != transaction, watched) << "a skipped one comes again";
    }
    // The server now expects another transaction than the client holds. The first video therefore
    // fails with a message and brings nothing, and the next one pays again: 300 and 300 make 600.
    change([](Account& account) { account.video = "that of another device"; });
    for (bool pays : {false, true}) {
        Awaited showing(ads.showAd("1", "1"));
        if (!pays) answer("GeneralPopup/okButton");
        world.runUntil([&] { return !showing.running(); });
        EXPECT_EQ(showing.value(), pays ? RewardedVideo::End::Finished : RewardedVideo::End::Failed);
        EXPECT_EQ(User::current()->coin, before + (pays ? 600 : 300));
    }
}

TEST_F(Shop, WhicheverRequestFailsThePagesCanStillBeUsed) {
    // The steps open the store and the shop themselves, so that they can be run again from the
    // start for each failure.
    everyMishap([this] {
        openStore();
        openShop();
        for (auto* tab : {"tabs[1]", "tabs[2]", "tabs[3]"}) openTab(tab);
        // These results are ignored on purpose: after a failed request a button may not be there,
        // and the steps must simply get through.
        world.tap("shopPackageController/ShopSmallProduct/productBtn");
        answer("ProductInfoPopup/rightButton");
        answer("GeneralImagePopup/okButton");
    });
}
