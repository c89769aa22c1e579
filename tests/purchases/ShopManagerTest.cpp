/*
 * Drives what players buy with crystals through ShopManager and the popups on the screen, and
 * checks both the texts and the outcome. CreditPurchases::buy() starts a purchase and stops while
 * its popup is open, so that a test can read the text, tap a button and then look at end. become()
 * changes the client's copy of the user, while change() alters the account on the server; a test
 * that really spends or buys needs the two to fit together.
 */
#include "game/purchases/ShopManager.h"
#include "game/core/Texts.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/AnswerOrder.h"
#include "game/purchases/CrystalPopup.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PopupZManager.h"
#include "tests/purchases/StoreFixture.h"

using End = Purchase::End;

namespace {
struct CreditPurchases : StoreTest {
    std::optional<End> end;
    void buy(ShopUserItem item) {
        // Cleared first, or the result of the purchase before could pass for this one's.
        end.reset();
        world.start([](ShopUserItem item, auto& end) -> Routine {
            end = (co_await ShopManager::GetInstance().buy(item)).end;
        }(item, end));
        world.run(0.5);
    }
    std::string told() { return world.text("GeneralPopup/textDesc"); }
    void become(const std::function<void(User&)>& change) {
        // Works on a copy and sets it as a whole, so the server still has the old values.
        User user = *User::current();
        change(user);
        InfoController::GetInstance().setInstanceInfo(user);
    }
};
} // namespace

TEST_F(CreditPurchases, CoinsJustBoughtStayWhenAnEarlierAnswerComesLate) {
    auto& connection = ServerConnection::GetInstance();
    double late = 4;
    // The first answer is held back for 4 seconds and later ones for 0, as exchange() returns the
    // old value and leaves 0 behind. The hero's answer is the first, so the coins overtake it.
    AnswerOrder::GetInstance().delay = [&late] { return std::exchange(late, 0); };
    auto hero = *UserHeroList::current()->begin();
    auto trained = connection.ask(ActionHeroUpgrade(hero->userHeroId, 1, hero->level, hero->exp));
    world.run(1);
    auto products = *InfoController::GetInstance().getInstanceInfo<ShopProductList>();
    auto coins = std::ranges::find(products, "23", [](auto& product) { return product->product_ID; });
    ASSERT_NE(coins, products.end());
    EXPECT_TRUE(result(connection.ask(ActionBuyProduct(**coins, 1, {}))).given.reward.TryGetCoin());
    // Makes sure that the overtaking took place: the earlier request must still be waiting when
    // the coins have arrived. Once it has finished, its older state must not replace the newer
    // coins.
    EXPECT_TRUE(trained.running());
    EXPECT_EQ(User::current()->coin, ObjectExtensions::ToInt(user().at("coin")));
    result(std::move(trained));
    agree();
}

TEST_F(CreditPurchases, LimitThenBalanceThenQuestionThenThanks) {
    auto settings = LocalSettingData::current();
    // The state is set on the client before the purchase, and the text shows which check came
    // first. A limit is told even with 0 credit. With 19 crystals for a price of 20 the player is
    // offered more, and with exactly 20 he is asked to confirm. Energy fills up to max_energy but
    // brings at least 50: a maximum of 40 gives 50, and one of 120 gives 120.
    struct Case {
        ShopUserItem item;
        std::function<void(User&)> state;
        std::string text, button;
        End end;
    } cases[] = {
        // Who can't have more isn't sent to buy crystals for it.
        {ShopUserItem::FriendLimit, [&](User& user) { user.credit = 0, user.friend_limit = settings->maxFriendLimit; },
         "You can't have more friends.", "okPanel/okButton", End::Over},
        {ShopUserItem::HeroLimit, [&](User& user) { user.credit = 0, user.hero_limit = settings->maxHeroLimit; },
         "Your hero house can't get any bigger.", "okPanel/okButton", End::Over},
        {ShopUserItem::Energy, [](User& user) { user.credit = 0, user.energy = user.max_energy = 50; },
         "Your energy is full.", "okPanel/okButton", End::Over},
        {ShopUserItem::HeroLimit, [](User& user) { user.credit = 19; }, "You need 20 crystals. Get some now?",
         "confirmPanel/leftButton", End::Declined},
        {ShopUserItem::HeroLimit, [](User& user) { user.credit = 20; }, "5 more hero places for 20 crystals?",
         "confirmPanel/leftButton", End::Declined},
        {ShopUserItem::Energy, [](User& user) { user.energy = 0, user.max_energy = 40; }, "50 energy for 10 crystals?",
         "confirmPanel/leftButton", End::Declined},
        {ShopUserItem::Energy, [](User& user) { user.energy = 0, user.max_energy = 120; },
         "120 energy for 10 crystals?", "confirmPanel/leftButton", End::Declined},
    };
    User before = *User::current();
    for (auto& c : cases) {
        // Each case starts from the same user, so no state leaks into the next.
        become([&](User& user) { user = before, c.state(user); });
        buy(c.item);
        EXPECT_EQ(told(), c.text);
        world.tap("GeneralPopup/" + c.button);
        world.run(0.5);
        EXPECT_EQ(end, c.end) << c.text;
    }
    // Back to the values from before the cases, since this purchase is confirmed and goes to the
    // server.
    become([&](User& user) { user = before; });
    buy(ShopUserItem::HeroLimit);
    world.tap("GeneralPopup/confirmPanel/rightButton");
    world.run(1);
    EXPECT_EQ(world.text("GeneralImagePopup/textDesc"), "Thank you! It's yours.");
    shot("thanks");
    // The new limit is already there while the thanks are still on the screen.
    EXPECT_EQ(User::current()->hero_limit, before.hero_limit + 5);
    world.tap("GeneralImagePopup/okButton");
    world.run(0.5);
    EXPECT_EQ(end, End::Bought);
}

TEST_F(CreditPurchases, CrystalsAreSoldOverWhateverLacksThem) {
    // Client and server both get 12. For a price of 100 the popup has to ask for 88 more, and the
    // doubled 60 bring 12 + 120 = 132, which is enough to close it.
    become([](User& user) { user.credit = 12; });
    change([](Account& account) { account.credit = 12; });
    std::optional<PopupButton> answer;
    world.start([](auto& answer) -> Routine {
        co_await GeneralPopupController::Ask("[[popup_buy_zephra]]");
        answer = co_await sellCrystals(100, "[[shop_stand_up_again]]");
    }(answer));
    world.run(0.5);
    world.tap("GeneralPopup/confirmPanel/rightButton");
    // Looks at the topmost popup on each of the 12 frames in which the question gives way to the
    // sale. The panel must stay fully opaque, so the change shows no fading in between.
    for (int frame = 0; frame < 12; ++frame, world.step())
        EXPECT_EQ(PopupZManager::getLatestPopup()->basePanel()->alpha(), 1) << "light after the question " << frame;
    world.run(2);
    shot("crystalPopup");
    EXPECT_EQ(world.text("reasonLabel"), "88 more and your team stands up again.");
    world.tap("BuyZephraAndroidPopup/UI_ShopItemListNode/productBtn"); // the first ones are doubled
    world.run(3);
    EXPECT_EQ(answer, PopupButton::RIGHT) << "it closes as soon as he has enough";
    EXPECT_EQ(User::current()->credit, 132);
}
