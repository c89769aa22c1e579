/*
 * Fills a shop page: load() gets two product lists, from the server or from what is known already,
 * and show() keeps them in _products and rebuilds the banners. A click on a banner starts
 * buying(), which leads from the questions to the purchase and then to new lists. The pages differ
 * in their overrides: where the lists come from, how the banners lie in rows, and what a click may
 * buy. The sold signal sets _outdated and show() clears it, so the flag tells whether a reload is
 * still due.
 */
#include "game/features/shop/ShopPage.h"

#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/features/shop/ProductInfoPopupController.h"
#include "game/features/shop/ShowBought.h"
#include "game/features/shop/UI_ShopProductBaseNode.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/PurchaseZManager.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(ShopFeatureAnController)
COMPONENT(ShopPackageController)
COMPONENT(ShopProductController)
COMPONENT(ShopEtcController)
COMPONENT(ShopGiftPackController)
COMPONENT(ShopStoneController)

namespace {
// An even index opens a row, so there is a last row whenever a cell is added: five products give
// rows of 2, 2 and 1, and an empty list gives none.
BannerRows pairs(const IProductList& products) {
    BannerRows rows;
    for (std::size_t i = 0; i < products.size(); ++i) {
        if (i % 2 == 0) rows.push_back({2, {}});
        rows.back().cells.push_back(products[i]);
    }
    return rows;
}
} // namespace

void ShopPage::onCreated() {
    ShopManager::GetInstance().sold.add(this, [this] {
        _outdated = true;
        if (active()) start(refresh(), "refresh");
    });
}
Routine ShopPage::refresh() { // unless it was bought here, which brings the new list by itself
    co_await until(nothingOpen);
    // The flag is read after the wait, not before it: a purchase on this page may have called
    // show() by then, which clears the flag and spares a second request.
    if (_outdated) load();
}

Routine ShopPage::loading() {
    auto lists = co_await ServerConnection::GetInstance().ask(wanted(), IfRefused::AskAgain);
    if (lists) show(std::move(*lists));
}

bool ShopPage::upToDate() const { // at midnight, what was sold out may be had again
    auto ended = [now = DateTimeHelper::getCurrentTimeStamp()](auto& product) {
        // A refresh_ts of 0 sets no end, and one equal to now counts as passed. Payment products
        // aren't looked at.
        return product->refresh_ts > 0 && product->refresh_ts <= now;
    };
    return _products && !_outdated && std::ranges::none_of(_products->shopProducts, ended);
}

void ShopPage::show(ProductLists products) {
    _products = std::move(products);
    _outdated = false;
    PoolHelper::DespawnChildren(PoolType::UI, uiTable->object());
    auto offer = [this](auto& cell, auto& product) {
        cell.show(product);
        // The click holds its own pointer to the product, which stays valid after _products is
        // replaced. A cell without a product gets no click.
        if (product) cell.productBtn->clicks.add(this, [this, product] { start(buying(product)); });
    };
    for (auto& row : rows(inShopOrder(_products->paymentProducts, _products->shopProducts, showsHidden()))) {
        auto& grid =
            PoolHelper::Spawn<Grid>(PoolType::UI, row.column == 1 ? "ShopRow" : "ShopSmallRow", &uiTable->object());
        fillRows<UI_ShopProductBaseNode>(grid, row.column == 1 ? "ShopLargeProduct" : "ShopSmallProduct", row.cells,
                                         offer);
    }
    uiTable->reposition();
    scrollView->measure();
    scrollView->toStart();
    changed();
}

UI_ShopProductBaseNode* ShopPage::cellOf(std::string_view productId) const {
    for (auto* cell : uiTable->object().componentsBelow<UI_ShopProductBaseNode>())
        if (cell->product && cell->product->product_ID == productId) return cell;
    return nullptr;
}

bool ShopPage::sells(const ShopProduct& product) const {
    return product.popupType == ShopProductPopupType::Credit || product.popupType == ShopProductPopupType::Coin;
}

Routine ShopPage::buying(IProductPtr product) {
    // Null for a payment product, which skips the sells() check and is bought through
    // PurchaseZManager below. The static cast there relies on there being no third kind.
    auto forCredit = std::dynamic_pointer_cast<const ShopProduct>(product);
    if (forCredit && !sells(*forCredit)) co_return;
    if (showsWhatIsInside()) {
        auto answer = co_await ProductInfoPopupController::Ask(product);
        // CENTER leads to the crystals and ends this purchase; only RIGHT goes on to buy.
        if (answer == PopupButton::CENTER) ShopManager::GetInstance().openCrystals();
        if (answer != PopupButton::RIGHT) co_return;
    }
    Purchase purchase;
    if (forCredit)
        purchase = co_await ShopManager::GetInstance().buy(forCredit, {1, asks(*forCredit), section()});
    else
        purchase = co_await PurchaseZManager::GetInstance().buyPaymentProduct(
            std::static_pointer_cast<const ShopPaymentProduct>(product));
    // Featured keeps its list, and what it sells may have been bought on another tab.
    if (purchase.end == Purchase::End::Over && section().featured && active()) load();
    if (!purchase) co_return;
    bought();
    co_await showBought(purchase, product);
    // The list that came with the purchase replaces the shop products while the payment products
    // are carried over, which saves a request. Without such a list, or on a page whose section has
    // no type, the page loads again.
    if (purchase.products && section().type != ShopProductType::None)
        show({std::move(*purchase.products), _products->paymentProducts});
    else
        load();
}

// --- Featured

void ShopFeatureAnController::onEnabled() {
    if (upToDate())
        show(products());
    else
        load();
}
Request<ProductLists> ShopFeatureAnController::wanted() const {
    return ActionFeaturedProductList(PurchaseZManager::store());
}

// --- Packages

Request<ProductLists> ShopPackageController::wanted() const {
    return ActionGetShopProductList(ShopProductType::HeroPackage, PurchaseZManager::store(),
                                    PaymentProductType::Package);
}
BannerRows ShopPackageController::rows(const IProductList& products) const {
    return packageRows(products, LocalSettingData::current()->tuto_gift_pack_id);
}

// --- Heroes

Request<ProductLists> ShopProductController::wanted() const {
    return ActionGetShopProductList(ShopProductType::Hero);
}
void ShopProductController::changed() {
    // show() runs again after a reload or a purchase, so the old countdown has to stop first, or
    // two would write the label and load.
    stopRoutine("countDown");
    start(countDown(), "countDown");
}
Routine ShopProductController::countDown() {
    constexpr int leastWait = 30; // a list that ends at once isn't asked for again at once
    auto shown = DateTimeHelper::getCurrentTimeStamp();
    auto& list = products().shopProducts;
    // The first product's end stands for the whole list. An empty list gives 0, which hides the
    // timer and skips the loop.
    std::int64_t end = list.empty() ? 0 : list.front()->refresh_ts;
    timerLabel->object().parent()->setActive(end > shown);
    for (std::int64_t left; (left = end - DateTimeHelper::getCurrentTimeStamp()) >= 0; co_await unscaledSeconds(1))
        timerLabel->setText(DateTimeHelper::textFromTimeStamp(left, left >= 3600 ? "H:mm:ss" : "mm:ss"));
    // With an end 10 seconds away the loop counts down to 0 in about 11 seconds, and this waits
    // the other 19 before loading.
    co_await unscaledSeconds(static_cast<double>(shown + leastWait - DateTimeHelper::getCurrentTimeStamp()));
    load();
}

// --- Energy and places

void ShopEtcController::load() {
    auto known = InfoController::GetInstance().getInstanceInfo<ShopProductList>();
    ProductLists lists;
    // Collected in the order of these ids, not of the known list; an id that isn't found there is
    // left out.
    for (auto* id : {"5", "2", "1"})
        for (auto& product : known ? *known : ShopProductList())
            if (product->product_ID == id) {
                lists.shopProducts.push_back(product);
                break;
            }
    show(std::move(lists));
}
BannerRows ShopEtcController::rows(const IProductList& products) const {
    BannerRows rows;
    for (auto& product : products) rows.push_back({1, {product}});
    return rows;
}

// --- Presents

void ShopGiftPackController::load() {
    auto known = InfoController::GetInstance().getInstanceInfo<ShopProductList>();
    ProductLists lists;
    // Without a known list an empty page is shown, which also takes away old banners.
    for (auto& product : known ? *known : ShopProductList())
        if (product->type == ShopProductType::Package) lists.shopProducts.push_back(product);
    show(std::move(lists));
}
BannerRows ShopGiftPackController::rows(const IProductList& products) const {
    BannerRows rows; // large ones, which say what is inside: nothing else does before he pays
    for (auto& product : products) rows.push_back({1, {product}});
    return rows;
}

// --- Elements

Request<ProductLists> ShopStoneController::wanted() const {
    return ActionGetShopProductList(ShopProductType::Stone);
}
BannerRows ShopStoneController::rows(const IProductList& products) const {
    return pairs(products);
}
