#pragma once
#include "game/purchases/Purchase.h"
#include "game/purchases/ShopRequests.h"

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
    Awaited<Purchase> buy(ShopUserItem item); // energy, or places for heroes or friends, at today's price
    Awaited<Purchase> buy(std::shared_ptr<const ShopProduct> product);
    Awaited<Purchase> buy(std::shared_ptr<const ShopProduct> product, Options options);

    // Whether the player has that much. If not, he is told, and lacking credit he is offered the shop.
    bool checkUserCredit(int credit);
    bool checkUserCoin(int coin);
    bool checkUserItem(int item_id, int count);

    void openCrystals();     // leads to the shop's crystals
    Signal<> crystalsWanted; // while the shop is open
    Signal<> sold;           // anything, for money too: what else is for sale may have changed

    // A product that is always sold, from the login: what it costs and gives. Null if there is none.
    static std::shared_ptr<const ShopProduct> productOf(ShopUserItem item);

private:
    Returning<Purchase> run(ShopUserItem item);
    Returning<Purchase> run(std::shared_ptr<const ShopProduct> product, Options options);
};
