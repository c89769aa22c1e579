#include "game/features/shop/LevelUpPackageZManager.h"
#include "game/features/shop/ProductInfoPopupController.h"
#include "game/features/shop/Shop2Layer.h"
#include "game/features/shop/SpecialOfferPopupController.h"
#include "game/features/shop/UI_ShopProductBaseNode.h"
#include "game/model/User.h"
#include "game/purchases/CrystalPopup.h"
#include "tests/purchases/StoreFixture.h"

namespace {
struct Shop : StoreTest {
    Shop2Layer* shop = nullptr;
    void openShop() {
        open("Shop2Layer");
        shop = LayerController::GetInstance().GetLayer<Shop2Layer>();
        world.runUntil([&] { return world.shows("shopFeatureAnController/ShopLargeProduct"); }, 5);
        world.run(0.5);
    }
    void openTab(const std::string& tab) {
        world.tap(tab);
        world.run(1);
    }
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
    world.tap("shopFeatureAnController/ShopLargeProduct/productBtn"); // the newcomer's basket
    world.run(1);
    shot("inside");
    int before = credit();
    EXPECT_TRUE(answer("ProductInfoPopup/rightButton"));
    EXPECT_TRUE(answer("GeneralPopup/okPanel/okButton"));
    EXPECT_EQ(credit(), before + 10);
    world.run(1);
    shot("featuredAfter");

    openTab("tabs[1]");
    shot("crystals");
    world.tap("buyZephraAndroidController/UI_ShopItemListNode/productBtn");
    world.run(1);
    EXPECT_EQ(credit(), before + 10 + 120) << "the first ones are doubled";

    openTab("tabs[2]");
    shot("heroes");
    world.tap("shopProductController/ShopSmallProduct/productBtn");
    EXPECT_TRUE(answer("GeneralPopup/confirmPanel/rightButton"));
    EXPECT_TRUE(answer("GeneralPopup/okPanel/okButton"));

    openTab("tabs[3]");
    shot("packages");
    openTab("tabs[4]");
    shot("supplies");
    world.tap("shopEtcController/ShopLargeProduct/productBtn");
    world.run(0.5);
    shot("question");
    EXPECT_EQ(SpecialOfferZManager::GetInstance().stats("purchaseCount"), 3);
}
