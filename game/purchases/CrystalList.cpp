/*
 * Shows the crystal products of the current store and sells them. Enabling the list shows the
 * products it still has, or loads them; loading puts them in order, and show rebuilds the cells
 * from _products, which must be set by then. A tap starts buying, which loads the list again after
 * a purchase, so that limits and prices are current.
 */
#include "game/purchases/CrystalList.h"

#include "engine/device/System.h"
#include "game/launch/AppDelegateZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/PurchaseZManager.h"
#include "game/purchases/ShopManager.h"
#include "game/purchases/Thanks.h"
#include "game/purchases/UI_ShopItemListNode.h"
#include "game/ui/PoolHelper.h"

COMPONENT(CrystalList)

namespace {
void payByCard() {
    System::GetInstance().openPage(LocalSettingData::current()->mycardURL);
    AppDelegateZManager::GetInstance().updateUserInfo = true;
}
} // namespace

ShopPaymentProductList CrystalList::inOrder(ShopPaymentProductList products, PaymentStore store, bool hiddenToo) {
    // A negative limit drops a product even where hidden ones are shown.
    std::erase_if(products, [&](auto& product) {
        return product->payment_store_id != std::to_string(static_cast<int>(store)) || product->overall.limit < 0 ||
               (product->hidden && !hiddenToo);
    });
    // false sorts before true: a product with limit 2 and order 5 comes before one with limit 0
    // and order 1.
    std::ranges::stable_sort(products, {},
                             [](auto& product) { return std::pair(product->overall.limit == 0, product->order); });
    return products;
}

void CrystalList::onCreated() {
    AppDelegateZManager::GetInstance().userInfoUpdated.add(this, [this] { load(); });
    ShopManager::GetInstance().sold.add(this, [this] {
        // Without products, onEnabled loads them anew instead of showing the old ones.
        if (!active()) _products.reset(); // the first ones are cheaper
    });
}
void CrystalList::onEnabled() {
    PurchaseZManager::GetInstance().settle();
    if (_products)
        show();
    else
        load();
}

void CrystalList::load() {
    if (active()) start(loading(), "loading");
}
Routine CrystalList::loading() {
    auto store = PurchaseZManager::store();
    auto products = co_await ServerConnection::GetInstance().ask(
        ActionPaymentProductList(PaymentProductType::Credit, store), IfRefused::AskAgain);
    // After a failure the earlier products and cells stay.
    if (!products) co_return;
    _products = inOrder(std::move(*products), store, showsHidden);
    show();
    scrollView->toStart();
}

void CrystalList::show() {
    PoolHelper::DespawnChildren(PoolType::UI, shopGrid->object());
    bool card = offersCard && LocalSettingData::current()->toggleMyacrd;
    for (auto& product : *_products) {
        // The card cell goes in once, right before the first product with limit 0; if there is
        // none, it doesn't appear.
        if (card && product->overall.limit == 0) {
            auto* cell = addCell();
            cell->showCard();
            cell->productBtn->clicks.add(payByCard);
            card = false;
        }
        auto* cell = addCell();
        cell->show(product);
        // Holds the product itself, so a reload that replaces _products doesn't take it away from
        // a running purchase.
        cell->productBtn->clicks.add(this, [this, product] { start(buying(product)); });
    }
    // Four products with leastCells 6 get two locked cells.
    for (int cells = static_cast<int>(_products->size()); cells < leastCells; ++cells) addCell()->setLocked(true);
    shopGrid->reposition();
    scrollView->measure();
}

UI_ShopItemListNode* CrystalList::addCell() {
    return &PoolHelper::Spawn<UI_ShopItemListNode>(PoolType::UI, "UI_ShopItemListNode", &shopGrid->object());
}

Routine CrystalList::buying(std::shared_ptr<const ShopPaymentProduct> product) {
    auto purchase = co_await PurchaseZManager::GetInstance().buyPaymentProduct(product);
    if (purchase.end == Purchase::End::Over) load(); // it was bought elsewhere
    if (!purchase) co_return;
    bought();
    if (thanks) co_await thankFor(purchase.given.reward, product->name);
    load();
}
