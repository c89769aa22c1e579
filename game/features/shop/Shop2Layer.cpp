/*
 * Runs the shop screen: it opens the wanted tab, holds back the end of its showing until no page
 * is loading, and passes visits and purchases to the special offers. The pages report purchases
 * through signals, which also set a flag that is read when the screen hides.
 */
#include "game/features/shop/Shop2Layer.h"

#include "game/purchases/PurchaseZManager.h"
#include "game/purchases/ShopManager.h"
#include "game/purchases/SpecialOfferZManager.h"

COMPONENT(Shop2Layer)
LOBBY_SCREEN(Shop2Layer, {.whenBelow = WhenBelow::Refill, .background = BGTag::StageMap})

void Shop2Layer::init(const LayerInfo& info) {
    _tab = valuesOf<Shop2LayerInfo>(info).tab;
}

void Shop2Layer::onCreated() {
    LobbyScreen::onCreated();
    ShopManager::GetInstance().crystalsWanted.add(this, [this] { openTab(ShopTab::Crystals); });
    std::initializer_list<ShopPage*> pages = {shopFeatureAnController.get(), shopPackageController.get(),
                                              shopProductController.get(), shopEtcController.get(),
                                              shopStoneController.get()};
    for (auto* page : pages) page->bought.add(this, [this] { doPurchase(); });
    // The crystal list is connected by itself, as it isn't a ShopPage.
    buyZephraAndroidController->bought.add(this, [this] { doPurchase(); });
    shopFeatureAnController->stands.add(this, [this] {
        tuto_callback();
        // Cleared so that listeners hear of the first page once, not each time it stands again.
        tuto_callback.clear();
    });
}

void Shop2Layer::Show() {
    LobbyScreen::Show();
    PurchaseZManager::GetInstance().settle();
    _didPurchased = false;
    auto& offers = SpecialOfferZManager::GetInstance();
    offers.updateStats("dailyShoppingCount");
    start(offers.showSpecialOfferPopupCoroutine(SpecialOfferType::Shopping));
    for (auto& tab : tabs) tab->setMayBeNone(false);
    // The wanted tab is used up here; the next showing opens Featured unless init names another.
    openTab(std::exchange(_tab, ShopTab::Featured));
}

Routine Shop2Layer::showing() {
    co_await endOfFrame(); // by then a page is open
    std::vector<Component*> pages = {buyZephraAndroidController.get()};
    for (auto* page : object().componentsBelow<ShopPage>()) pages.push_back(page);
    // The pages are watched by the name of their routine, so "loading" must match the name they
    // use.
    co_await until(
        [pages] { return std::ranges::none_of(pages, [](auto* page) { return page->runsRoutine("loading"); }); });
    co_await LobbyScreen::showing();
}

void Shop2Layer::OnHideDone() {
    // A visit without a purchase sets the count back to 0.
    if (!_didPurchased) SpecialOfferZManager::GetInstance().setStats("purchaseCount", 0);
    for (auto& tab : tabs) {
        // Allowed first, since afterwards no tab is left on.
        tab->setMayBeNone(true);
        tab->set(false);
    }
    LobbyScreen::OnHideDone();
}

void Shop2Layer::doPurchase() {
    _didPurchased = true;
    SpecialOfferZManager::GetInstance().updateStats("purchaseCount");
}
