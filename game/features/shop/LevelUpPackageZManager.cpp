/*
 * Fetches the level packages, sorts them, announces them and sells them. Whatever changes _lists
 * calls sort() next, which rebuilds _productList and tells the listeners, so an open popup
 * follows. checkOnce() fetches and then shows the dialog and the guide if a package is available;
 * forget() empties everything and lets that check run again.
 */
#include "game/features/shop/LevelUpPackageZManager.h"

#include "game/core/UserDefaultZManager.h"
#include "game/features/shop/LevelUpPackagePopupController.h"
#include "game/features/shop/ShowBought.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/PurchaseZManager.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/guide/Guide.h"
#include "game/ui/guide/Tuto_DialogHelper.h"

#include <boost/algorithm/string.hpp>

namespace {
constexpr std::string_view seenKey = "LevelPackageDialog", pointerKey = "level_up_package_tuto";
} // namespace

Routine LevelUpPackageZManager::checkOnce() {
    if (_checked) co_return;
    // A caller who comes while a fetch is running waits for that one instead of asking the server
    // twice.
    if (!_fetching.running()) _fetching = World::current().start(getShopProduct());
    co_await _fetching;
    if (isPackageAvailable()) co_await showUnlockDialog();
    // Set after a failed fetch too, so the next call does not ask again until forget() clears it.
    _checked = true;
}

void LevelUpPackageZManager::forget() {
    _lists = {};
    _checked = false;
    sort();
}
Routine LevelUpPackageZManager::getShopProduct() {
    auto lists = co_await ServerConnection::GetInstance().ask(ActionGetShopProductList(
        ShopProductType::LevelUpPackage, PurchaseZManager::store(), PaymentProductType::LevelUpPackage, false));
    // A failed fetch keeps the earlier lists and tells nobody.
    if (!lists) co_return;
    _lists = std::move(*lists);
    sort();
}
void LevelUpPackageZManager::sort() {
    _productList = inShopOrder(_lists.paymentProducts, _lists.shopProducts, true);
    // Stable, so packages of one level keep their shop order. checkUserLevelForTuto() relies on
    // the lowest level being in front.
    std::ranges::stable_sort(_productList, {}, [](auto& product) { return product->levelUp(); });
    productListDidUpdated();
}

IProductList LevelUpPackageZManager::availProductList() const {
    IProductList available;
    std::ranges::copy_if(_productList, std::back_inserter(available),
                         [](auto& product) { return product->isLevelPackageUnlocked() && product->canPurchase(); });
    return available;
}
std::int64_t LevelUpPackageZManager::getEarliestExpireTime() const {
    // Zero stands for none yet, and is also the answer when nothing is available. Ends of 500, 300
    // and 400 give 300.
    std::int64_t earliest = 0;
    for (auto& product : availProductList())
        if (auto end = product->since_lv_up_end_ts; !earliest || end < earliest) earliest = end;
    return earliest;
}

Returning<Purchase> LevelUpPackageZManager::sell(IProductPtr package) {
    Purchase purchase;
    if (auto product = std::dynamic_pointer_cast<const ShopProduct>(package)) {
        if (product->canPurchase() && product->popupType != ShopProductPopupType::Credit) co_return purchase;
        ProductSection section{ShopProductType::LevelUpPackage};
        purchase = co_await ShopManager::GetInstance().buy(product, {.section = section});
        if (!purchase) co_return purchase;
        // The purchase itself brings the new shop list, so this branch needs no further fetch.
        _lists.shopProducts = purchase.products.value_or(ShopProductList());
        sort();
    } else {
        // Whatever is not a ShopProduct is taken for a ShopPaymentProduct without a check. A third
        // kind of product would need its own branch before this.
        auto payment = std::static_pointer_cast<const ShopPaymentProduct>(package);
        purchase = co_await PurchaseZManager::GetInstance().buyPaymentProduct(payment);
        if (purchase.end != Purchase::End::Declined) co_await getShopProduct(); // it may have been bought elsewhere
    }
    if (purchase) co_await showBought(purchase, package);
    co_return purchase;
}

// The dialog comes once for each package, the finger once in all.
Routine LevelUpPackageZManager::showUnlockDialog() {
    auto& files = UserDefaultZManager::GetInstance();
    std::vector<std::string> seen;
    auto known = files.Load<std::string>(seenKey, FileType::UserDefault);
    // Splitting an empty text would yield one empty id, which would then be saved with the others.
    if (!known.empty()) boost::split(seen, known, boost::is_any_of("|"));
    auto before = seen.size();
    for (auto& product : availProductList())
        if (!std::ranges::count(seen, product->product_ID)) seen.push_back(product->product_ID);
    // With "a|b" saved and b and c available, "a|b|c" is written, and three against two brings the
    // dialog. Saving comes before the waits, so a dialog that is cut short does not return for the
    // same package.
    files.Save(boost::join(seen, "|"), seenKey, FileType::UserDefault);
    if (seen.size() > before) {
        // The dialog waits until no popup is open.
        co_await until([] { return !PopupZManager::getLatestPopup(); });
        co_await Tuto_DialogHelper::WaitForDialogDone("level_up_package");
    }
    if (!checkUserLevelForTuto()) co_return;
    // Noted before the guide starts, so one that is broken off does not come again.
    files.Save(true, pointerKey, FileType::GlobalDefault);
    Guide guide("level_up_package");
    co_await guide.ended();
}

bool LevelUpPackageZManager::checkUserLevelForTuto() const {
    // The level compared is the lowest in the whole list, whether or not that package is still
    // available.
    return !UserDefaultZManager::GetInstance().Load<bool>(pointerKey, FileType::GlobalDefault) &&
           isPackageAvailable() && User::current()->level >= _productList.front()->levelUp();
}

void LevelUpPackageZManager::openPopup() {
    // Without this the popup would be created only to leave again, since its show() goes out on an
    // empty list.
    if (!isPackageAvailable()) return;
    auto& popup = PopupZManager::Create<LevelUpPackagePopupController>("LevelUpPackagePopup");
    popup.popupName = PopupName::POPUP_LEVELUPPACKAGE;
    PopupZManager::ShowOnce(popup);
}
