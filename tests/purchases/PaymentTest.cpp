/*
 * Plays purchases for money from the order to the credit, against a test store and a server that
 * can be told to fail. Payments::buy() taps messages away until the purchase ends, afterSale()
 * lets the request after the payment fail, and settle() hands in what the store still holds. The
 * tests then compare the credit, the receipts held by the store and the server's accounts, also
 * after restarts, changes of player and jumps of the clock. The rule behind them is that a payment
 * is credited once, to the player who ordered.
 */
#include "game/model/User.h"
#include "server/AccountStore.h"
#include "tests/purchases/StoreFixture.h"

using End = Purchase::End;
using namespace std::chrono_literals;

namespace {
struct Payments : StoreTest {
    // Taps whatever the player is told, until the purchase is over.
    End buy(std::string_view id) {
        auto product = payment(id);
        std::optional<End> end;
        // The product is a parameter and not a capture: a coroutine copies its parameters into its
        // frame, while captures stay in the lambda. end is a reference to the local above, so the
        // routine has to finish before buy() returns.
        auto buying = [](auto product, auto& end) -> Routine {
            end = (co_await PurchaseZManager::GetInstance().buyPaymentProduct(product)).end;
        };
        world.start(buying(product, end));
        // Each round waits for the end or for the next message, whichever comes first. If 100
        // rounds don't bring the end, value() throws on the empty optional and the test fails
        // instead of hanging.
        for (int i = 0; i < 100 && !end; ++i) {
            world.runUntil([&] { return end || world.shows("GeneralPopup/okPanel/okButton"); }, 10);
            if (!end) world.tap("GeneralPopup/okPanel/okButton");
        }
        return end.value();
    }
    void settle() {
        auto settling = PurchaseZManager::GetInstance().settle();
        world.runUntil([&] { return !settling.running(); });
    }
    // The request after the next sale, with its automatic repetition
    void afterSale(GameServer::Trouble trouble) {
        // The store calls this when the player is to pay, so the order has gone through by then
        // and the troubles meet the request that follows. Clearing ask makes the next sale an
        // ordinary one. It may also destroy this lambda with its captures, so nothing after it may
        // use them.
        store->ask = [this, trouble](StoreProduct) -> Returning<bool> {
            server->next(trouble);
            server->next(trouble);
            store->ask = nullptr;
            co_return true;
        };
    }
};
} // namespace

TEST_F(Payments, WhoPaysGetsWhatHePaidFor) {
    int before = credit();
    EXPECT_EQ(PurchaseZManager::priceOf("crystals_330"), "$4.99");
    EXPECT_EQ(buy("crystals_330"), End::Bought);
    EXPECT_EQ(credit(), before + 330 + 30);
    EXPECT_EQ(User::current()->credit, credit());
    EXPECT_TRUE(store->held.empty());
    EXPECT_EQ(buy("crystals_330"), End::Bought) << "as often as he likes";

    // The first purchase of this product brings 120. With two times 330 + 30 = 360 before it, the
    // total is 840.
    EXPECT_EQ(buy("crystals_60_first"), End::Bought);
    EXPECT_EQ(buy("crystals_60_first"), End::Over) << "that one only once";
    EXPECT_EQ(credit(), before + 2 * 360 + 120);
}

TEST_F(Payments, AClosedPurseIsNoPurchase) {
    store->ask = [](StoreProduct) -> Returning<bool> { co_return false; };
    int before = credit();
    EXPECT_EQ(buy("crystals_60"), End::Declined);
    EXPECT_FALSE(PurchaseZManager::GetInstance().isPurchasing());
    EXPECT_EQ(credit(), before);
    change([](Account& account) { EXPECT_TRUE(account.orders.empty()) << "the order was withdrawn"; });
}

TEST_F(Payments, AFullDeviceSellsNothingAndAsksForNoMoney) {
    int before = credit();
    std::filesystem::create_directory(data / "store.json.new"); // so that nothing can be written there
    EXPECT_EQ(buy("crystals_60"), End::Declined);
    EXPECT_EQ(credit(), before);
    // The failed attempt must leave nothing behind that stands in the way of the next one.
    std::filesystem::remove(data / "store.json.new");
    EXPECT_EQ(buy("crystals_60"), End::Bought) << "as soon as there is room";
    EXPECT_EQ(credit(), before + 60);
}

TEST_F(Payments, OnlyANoToTheReceiptTakesItFromTheStore) {
    // consumed tells whether the store gives up the receipt although nothing was credited. A
    // broken reply and the codes 100002 and 100003 leave it held for another try. After 2001 it is
    // gone, and settle() has nothing left to credit.
    struct Case {
        GameServer::Trouble trouble;
        bool consumed;
    } cases[] = {{{.httpStatus = 500}, false},
                 {{.errorCode = "100002"}, false},
                 {{.errorCode = "100003"}, false},
                 {{.errorCode = "2001"}, true}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.trouble.errorCode);
        int before = credit();
        afterSale(c.trouble);
        EXPECT_EQ(buy("crystals_60"), End::Over);
        EXPECT_EQ(credit(), before);
        EXPECT_EQ(store->held.empty(), c.consumed);
        settle();
        EXPECT_EQ(credit(), c.consumed ? before : before + 60) << "he gets it as soon as the server can be asked";
        EXPECT_TRUE(store->held.empty());
    }
}

// The store sells nothing that it still holds: buying again brings what was paid for before.
TEST_F(Payments, WhatTheStoreHoldsIsCreditedInPlaceOfARefusal) {
    int before = credit();
    afterSale({.httpStatus = 500});
    buy("crystals_60");
    // This brings the crystals of the first payment, so the total is 60 and not 120. The store is
    // free again afterwards, and the third purchase adds its own 60.
    EXPECT_EQ(buy("crystals_60"), End::Bought);
    EXPECT_EQ(credit(), before + 60);
    EXPECT_EQ(buy("crystals_60"), End::Bought);
    EXPECT_EQ(credit(), before + 120);
}

TEST_F(Payments, WhatAnotherPlayerPaidForIsNobodyElsesPurchase) {
    afterSale({.httpStatus = 500});
    buy("crystals_60");
    std::string first = token;
    int before = credit(), paid = 0;
    {
        AccountStore accounts(data / "accounts.sqlite");
        token = accounts.newToken(accounts.create("another player of this device"));
    }
    restart();
    openStore();
    store->ask = [&paid](StoreProduct) -> Returning<bool> {
        ++paid;
        co_return true;
    };
    int his = credit();
    EXPECT_EQ(buy("crystals_60"), End::Bought);
    // One payment shows that the second player paid for his own crystals and wasn't given the ones
    // held for the first. Those went to the first player, who has 60 more when his token is back.
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(credit(), his + 60);
    token = first;
    EXPECT_EQ(credit(), before + 60);
}

TEST_F(Payments, AReceiptIsCreditedOnceAndToWhoOrdered) {
    auto order = result(ServerConnection::GetInstance().ask(ActionGetPayLoad("1")));
    std::string receipt = boost::json::serialize(Dict{{"developerPayload", order.payLoad}});
    Dict verify{{"c", "p"}, {"a", "v"}, {"m", 2}, {"p", "crystals_60"}, {"r", receipt}, {"s", ""}};
    int before = credit();
    std::string mine = token;
    { // somebody else plays on the device by now
        AccountStore accounts(data / "accounts.sqlite");
        token = accounts.newToken(accounts.create("another device"));
    }
    int others = credit();
    // The receipt names an order and the order belongs to a player, so the sender's credit stays
    // as it was and the one who ordered gets 60. The same receipt sent again is answered with
    // success but adds nothing.
    EXPECT_EQ(ask(verify).at("suc"), 1);
    EXPECT_EQ(credit(), others);
    token = mine;
    EXPECT_EQ(credit(), before + 60);
    EXPECT_EQ(ask(verify).at("suc"), 1);
    EXPECT_EQ(credit(), before + 60);
    verify["p"] = "crystals_330";
    EXPECT_EQ(ask(verify).at("suc"), 0) << "it is for another product";
}

// The 30 days that were paid for have their letters, whenever the player comes.
TEST_F(Payments, EachDayOfASubscriptionHasItsLetter) {
    std::vector<int> daily(45);
    std::iota(daily.begin(), daily.end(), 0);
    // The daily visits, 0 to 44, run past the end of the 30 days. The others leave gaps, come only
    // after the end, or lie around the last day.
    const std::vector<int> patterns[] = {daily, {0, 10, 40}, {40}, {3, 4, 29}, {28, 29, 30, 31}};
    for (auto& visits : patterns) {
        SCOPED_TRACE(testing::PrintToString(visits));
        change([](Account& account) { account.mails.clear(), account.subscriptions.clear(); });
        EXPECT_EQ(buy("moon_crystals"), End::Bought);
        int today = 0;
        for (int day : visits) {
            // Moves the clock by the distance from the last visit: 0, 10, 40 become steps of 0, 10
            // and 30 days.
            later(std::chrono::hours(24 * (day - std::exchange(today, day))));
            server->next({.loseReply = true}); // of the first request of the day
            ask({{"i", {{"us", List()}}}});
            if (day % 7 == 3) restart(), openStore();
            user();
        }
        change([](Account& account) {
            int brought = 0;
            std::set<std::int64_t> days;
            for (auto& mail : account.mails) {
                if (mail.content != "[[message_subscription]]") continue;
                brought += ObjectExtensions::ToInt(mail.reward.at("credit"));
                // Days are counted eight hours ahead of UTC, so a letter sent at 17:00 UTC belongs
                // to the next date.
                days.insert((mail.sent + 8 * 3600) / DateTimeHelper::day);
            }
            EXPECT_EQ(brought, 900);
            EXPECT_EQ(days.size(), 30u) << "each has the date of its day";
        });
    }
    // Somebody puts the clock back: the letter of the latest day counts as today's.
    change([](Account& account) { account.mails.clear(), account.subscriptions.clear(); });
    buy("moon_crystals");
    // These are steps and not dates: they lead to the days 0, 9, 0, 0, 1 and 41. A day that comes
    // round again must bring no second letter, and the last step goes beyond the term, so the
    // total stays 30.
    for (int days : {0, 9, -9, 0, 1, 40}) {
        later(std::chrono::hours(24 * days));
        user();
    }
    change([](Account& account) { EXPECT_EQ(account.mails.size(), 30u); });
}

// Killed at any moment and started again, the player has what he paid for, once, and can buy it again.
TEST_F(Payments, NoMomentToBeKilledCostsMoney) {
    int before = credit(), paid = 0;
    // Lets a frame pass before it counts the payment, so a round can also be cut off while the
    // player is still being asked.
    auto pay = [&paid](StoreProduct) -> Returning<bool> {
        co_await nextFrame();
        ++paid;
        co_return true;
    };
    bool over = false;
    // Each round gives the purchase one frame more than the last before the restart, until it ends
    // within its frames. The kill thus moves along the whole way, and after each one the credit
    // must match the payments counted so far.
    for (int frames = 1; !over; ++frames) {
        SCOPED_TRACE(frames);
        store->ask = pay;
        auto product = payment("crystals_60");
        world.start([](auto product, bool& over) -> Routine {
            co_await PurchaseZManager::GetInstance().buyPaymentProduct(product);
            over = true;
        }(product, over));
        for (int i = 0; i < frames; ++i) world.step();
        restart();
        openStore();
        settle();
        EXPECT_EQ(credit(), before + 60 * paid);
        EXPECT_TRUE(store->held.empty());
        // Ends the test if the purchase never gets over, as the loop has no other limit.
        ASSERT_LT(frames, 100);
    }
    EXPECT_GT(paid, 2) << "some ended after he had paid";
}

TEST_F(Payments, WhateverBecomesOfARequestThePlayerGoesOn) {
    everyMishap([this] {
        later(10s); // or the server takes the same order in the same second for a repetition, and answers from memory
        openStore();
        settle();
        auto product = payment("crystals_60");
        world.start([](auto product) -> Routine {
            co_await PurchaseZManager::GetInstance().buyPaymentProduct(product);
        }(product));
        // buy() would tap the messages away and wait for the end. Here nobody taps, and the
        // purchase may still be open when the time is up.
        world.run(8);
    });
}
