#pragma once
#include "engine/scene/World.h"
#include "game/purchases/ShopRequests.h"

// What a purchase came to
struct Purchase {
    enum class End {
        Bought,
        Declined, // the player wants to go on without it
        Over      // he can't have it, went to the shop, or the request failed: all has been said
    };
    End end = End::Over;
    std::optional<ShopProductList> products; // of the section asked for
    explicit operator bool() const { return end == End::Bought; }
};

// A purchase under way. It goes on even if whoever awaits it is gone.
class PurchaseRun {
public:
    explicit PurchaseRun(std::shared_ptr<Purchase> purchase, RoutineHandle run)
        : _purchase(std::move(purchase)),
          _run(std::move(run)) {}
    auto operator co_await() const {
        struct Wait {
            std::shared_ptr<Purchase> purchase;
            decltype(std::declval<const RoutineHandle&>().operator co_await()) end;
            bool await_ready() { return end.await_ready(); }
            void await_suspend(std::coroutine_handle<> at) { end.await_suspend(at); }
            Purchase await_resume() { return std::move(*purchase); }
        };
        return Wait{_purchase, _run.operator co_await()};
    }

private:
    std::shared_ptr<Purchase> _purchase;
    RoutineHandle _run;
};

// What players buy in place, wherever they lack it
enum class ShopUserItem { None, Energy, HeroLimit, FriendLimit, GiftPack, Stone, Hero, HeroPackage };

// Sells whatever costs credit or coins, from any screen: limit, balance, question, request and thanks.
//
//     if (co_await ShopManager::GetInstance().buy(ShopUserItem::HeroLimit)) summonAgain();
//     if (!ShopManager::GetInstance().checkUserCredit(price)) return;     // before a request of your own
//
// The account's record follows by itself.
class ShopManager {
public:
    static ShopManager& GetInstance() { return World::current().service<ShopManager>(); }

    struct Options {
        int quantity = 1;
        bool ask = true; // false if the player has seen the price and pressed "buy" already
        ProductSection section = {};
    };
    PurchaseRun buy(ShopUserItem item); // energy, or places for heroes or friends, at today's price
    PurchaseRun buy(std::shared_ptr<const ShopProduct> product);
    PurchaseRun buy(std::shared_ptr<const ShopProduct> product, Options options);

    // Whether the player has that much. If not, he is told, and lacking credit he is offered the shop.
    bool checkUserCredit(int credit);
    bool checkUserCoin(int coin);

    // A product that is always sold, from the login: what it costs and gives. Null if there is none.
    static std::shared_ptr<const ShopProduct> productOf(ShopUserItem item);

private:
    Routine run(ShopUserItem item, std::shared_ptr<Purchase> purchase);
    Routine run(std::shared_ptr<const ShopProduct> product, Options options, std::shared_ptr<Purchase> purchase);
};
