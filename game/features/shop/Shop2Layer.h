#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/shop/ShopPage.h"
#include "game/hub/LobbyScreen.h"
#include "game/purchases/CrystalList.h"

// The shop: a tab for each page. Visits and purchases are counted for the special offers.
enum class ShopTab { Featured, Crystals, Heroes, Packages, Supplies, Stones }; // in the order of `tabs`
ENUMERATORS(ShopTab, Featured, Crystals, Heroes, Packages, Supplies, Stones)

class Shop2Layer final : public LobbyScreen {
public:
    struct Shop2LayerInfo : LayerInfo {
        ShopTab tab{};
        FIELDS(Shop2LayerInfo, NoFields, tab)
    };
    void init(const LayerInfo&) override;
    void Show() override;
    void OnHideDone() override;

    Signal<> tuto_callback; // the first page stands

    std::vector<Ref<Toggle>> tabs;
    Ref<ShopFeatureAnController> shopFeatureAnController;
    Ref<CrystalList> buyZephraAndroidController;
    Ref<ShopProductController> shopProductController;
    Ref<ShopPackageController> shopPackageController;
    Ref<ShopEtcController> shopEtcController;
    Ref<ShopStoneController> shopStoneController;
    FIELDS(Shop2Layer, LobbyScreen, tabs, shopFeatureAnController, buyZephraAndroidController, shopProductController,
           shopPackageController, shopEtcController, shopStoneController)

protected:
    void onCreated() override;
    Routine showing() override;

private:
    void doPurchase();
    void openTab(ShopTab tab) { tabs[static_cast<std::size_t>(tab)]->set(true); }
    ShopTab _tab{}; // wanted at the next showing
    bool _didPurchased = false;
};
