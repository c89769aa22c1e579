#pragma once
#include "game/features/shop/ShopBanners.h"
#include "game/purchases/PurchaseRun.h"
#include "game/purchases/ShopRequests.h"

// Packages that a level opens for some time, for money or crystals. The home shows how long they stay, tells of new
// ones, and points at them once.
class LevelUpPackageZManager {
public:
    static LevelUpPackageZManager& GetInstance() { return World::current().service<LevelUpPackageZManager>(); }

    void checkOnce();         // when the home first opens, after its offers
    Routine getShopProduct(); // what the server has now
    bool isPackageAvailable() const { return !availProductList().empty(); }
    IProductList availProductList() const;      // the lowest level first
    std::int64_t getEarliestExpireTime() const; // 0 without any
    PurchaseRun buy(IProductPtr package);
    void openPopup();
    Signal<> productListDidUpdated;

private:
    Routine check();
    Routine showUnlockDialog();
    bool checkUserLevelForTuto() const;
    Routine buy(IProductPtr package, std::shared_ptr<Purchase> purchase);
    void sort();

    ProductLists _lists;
    IProductList _productList; // of both kinds
    bool _checked = false;
};
