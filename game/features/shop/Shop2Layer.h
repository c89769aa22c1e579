#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/shop/ShopPage.h"
#include "game/hub/LobbyScreen.h"
#include "game/purchases/CrystalList.h"

// The shop: a tab for each page. Visits and purchases are counted for the special offers.
class Shop2Layer final : public LobbyScreen {
public:
    struct Shop2LayerInfo : LayerInfo {};
    void init(const LayerInfo&) override;
    void Show() override;
    void OnHideDone() override;

    Signal<> tuto_callback; // the first page stands

    std::vector<Ref<Toggle>> tabs; // the fourth opens the packages
    Ref<ShopFeatureAnController> shopFeatureAnController;
    Ref<CrystalList> buyZephraAndroidController;
    Ref<ShopProductController> shopProductController;
    Ref<ShopPackageController> shopPackageController;
    Ref<ShopEtcController> shopEtcController;
    FIELDS(Shop2Layer, LobbyScreen, tabs, shopFeatureAnController, buyZephraAndroidController, shopProductController,
           shopPackageController, shopEtcController)

private:
    void doPurchase();
    bool _didPurchased = false;
};
