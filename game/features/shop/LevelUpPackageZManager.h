#pragma once
#include "game/features/shop/ShopBanners.h"
#include "game/purchases/Purchase.h"
#include "game/purchases/ShopRequests.h"

// Packages that a level opens for some time, for money or crystals. The home shows how long they stay, tells of new
// ones, and points at them once.
class LevelUpPackageZManager {
public:
    static LevelUpPackageZManager& GetInstance() { return World::current().service<LevelUpPackageZManager>(); }

    // The home's, after its offers. Who leaves meanwhile is told at his next visit.
    Routine checkOnce();
    void checkAgain() { _checked = false; } // a won mission may have opened some
    void forget();                          // whoever plays next has others
    Routine getShopProduct();               // what the server has now
    bool isPackageAvailable() const { return !availProductList().empty(); }
    IProductList availProductList() const;      // the lowest level first
    std::int64_t getEarliestExpireTime() const; // 0 without any
    Awaited<Purchase> buy(IProductPtr package) { return Awaited(sell(std::move(package))); }
    void openPopup();
    Signal<> productListDidUpdated;

private:
    Routine showUnlockDialog();
    bool checkUserLevelForTuto() const;
    Returning<Purchase> sell(IProductPtr package);
    void sort();

    ProductLists _lists;
    IProductList _productList; // of both kinds
    RoutineHandle _fetching;
    bool _checked = false;
};
