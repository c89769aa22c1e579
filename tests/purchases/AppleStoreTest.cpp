/*
 * Follows receipts from the phone's store to the player's credit. Kit hands over the transaction
 * that the test has put in next, Receipts places Kit and AppleStore in the world, and pending()
 * shows the text kept on the device until the server has answered. The test goes through purchases
 * that fail, one that succeeds, and transactions that come unasked, with a player logged in and
 * without one.
 */
#include "game/purchases/AppleStore.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/User.h"
#include "tests/purchases/StoreFixture.h"

namespace {
struct Kit final : StoreKit {
    StoreTransaction next;
    bool isLoaded() const override { return true; }
    void buy(const std::string& id) override {
        next.productId = id;
        // Posted, so the transaction comes after buy() has returned and not from inside it.
        World::current().post([this] { updated(next); });
    }
};

struct Receipts : PlayerTest {
    Kit* kit = nullptr;
    Receipts() {
        // The world owns the kit; the pointer lets the test set next and call updated().
        kit = static_cast<Kit*>(&world.provide<StoreKit>(std::make_unique<Kit>()));
        world.provide<Billing>(std::make_unique<AppleStore>());
    }
    int credit() { return User::current()->credit; }
    std::string receipt() { // as the server wants it: it names an order
        auto order = ask({{"c", "p"}, {"a", "p"}, {"k", 1}});
        return boost::json::serialize(Dict{{"developerPayload", order.at("payment_payload")}});
    }
    Purchase::End buy() {
        ShopPaymentProduct product;
        product.product_ID = "crystals_60";
        std::optional<Purchase::End> end;
        world.start([](auto product, auto& end) -> Routine {
            end = (co_await PurchaseZManager::GetInstance().buyPaymentProduct(product)).end;
        }(std::make_shared<const ShopPaymentProduct>(product), end));
        world.run(8);
        // A purchase still running after 8 seconds comes out as Over, which none of the checks
        // below accept.
        return end.value_or(Purchase::End::Over);
    }
    std::string pending() {
        return UserDefaultZManager::GetInstance().Load<std::string>("iapDataDict", FileType::GlobalDefault);
    }
};
} // namespace

TEST_F(Receipts, StayOnTheDeviceUntilTheServerHasAnswered) {
    using enum StoreTransaction::State;
    int before = credit();
    for (auto state : {Failed, Deferred}) {
        kit->next = {state, {}, "t0", "no", 2, "cancelled"};
        EXPECT_EQ(buy(), Purchase::End::Declined);
        EXPECT_EQ(pending(), "");
    }
    kit->next = {Purchased, {}, "t1", receipt()};
    EXPECT_EQ(buy(), Purchase::End::Bought);
    EXPECT_EQ(credit(), before + 60);
    // An empty dictionary and not an empty string: the receipt was noted and then taken out again.
    EXPECT_EQ(pending(), "{}");

    // One is allowed while nobody waits, and one belongs to somebody else who played here.
    UserDefaultZManager::GetInstance().Save(
        std::string(
            R"({"t8":{"account_id":"999","product_identifier":"x","transaction_identifier":"t8","receipt":"r"}})"),
        "iapDataDict", FileType::GlobalDefault);
    // No buy() waits for this one. It is credited and removed, while the entry of account 999
    // stays.
    kit->updated({Purchased, "crystals_60", "t2", receipt()});
    world.run(8);
    EXPECT_EQ(credit(), before + 120);
    EXPECT_NE(pending().find("t8"), std::string::npos) << "it waits for its owner";
    EXPECT_EQ(pending().find("t2"), std::string::npos);

    // The phone delivers one while the game starts, before anybody has logged in.
    auto user = User::current();
    // Without a User the receipt can't be credited and has to stay noted; settle() sends it in
    // once the user is back.
    InfoController::GetInstance().resetInstanceInfo<User>();
    kit->updated({Purchased, "crystals_60", "t3", receipt()});
    world.run(1);
    EXPECT_NE(pending().find("t3"), std::string::npos);
    InfoController::GetInstance().setInstanceInfo(user);
    PurchaseZManager::GetInstance().settle();
    world.run(8);
    EXPECT_EQ(credit(), before + 180);
    EXPECT_EQ(pending().find("t3"), std::string::npos);
}
