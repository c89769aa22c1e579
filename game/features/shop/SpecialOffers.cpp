/*
 * Runs special offers from the event that calls for them to the purchase. fetch() keeps the
 * payment products that the offers name, pick() draws from those for sale, and run() shows the
 * picks in turn through offer(). The products, the fetch under way and the number of the latest
 * run are shared through offers(). Other code gets in by two hooks of SpecialOfferZManager, which
 * are set at the bottom.
 */
#include "game/features/shop/ProductInfoPopupController.h"
#include "game/features/shop/ShowBought.h"
#include "game/features/shop/SpecialOfferPopupController.h"

#include "engine/base/AtEnd.h"
#include "game/core/WeightPicker.h"
#include "game/model/OfPlayer.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/PurchaseZManager.h"
#include "game/ui/DialogPopupController.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PopupZManager.h"

// Brings the offers that fit what has just happened, one after the other, and never over something that is open.
namespace {
using PaymentProduct = std::shared_ptr<const ShopPaymentProduct>;

struct Offers { // what the server sells of them now
    std::map<std::string, PaymentProduct> products;
    RoutineHandle fetching;
    int run = 0; // the latest takes the turn of those before
};
Offers& offers() {
    return ofPlayer<Offers>();
}

Routine fetch() {
    std::vector<std::string> ids;
    for (auto& offer : SpecialOffer::read(*LocalSettingData::current()))
        for (auto& product : offer.products)
            if (!std::ranges::count(ids, product.productId)) ids.push_back(product.productId);
    if (ids.empty()) co_return;
    auto found =
        co_await ServerConnection::GetInstance().send(ActionPaymentProductList(PurchaseZManager::store(), ids, false));
    if (!found) co_return; // the player isn't bothered; what was known may still be offered
    offers().products.clear();
    for (auto& product : *found) offers().products[product->product_ID] = product;
}
Routine update() {
    // Whoever asks during a fetch waits for that one instead of sending a second request.
    if (!offers().fetching.running()) offers().fetching = World::current().start(fetch());
    co_await offers().fetching;
}

// Null both for a product that the last fetch didn't bring and for one that can't be bought now.
PaymentProduct forSale(const std::string& productId) {
    auto found = offers().products.find(productId);
    return found != offers().products.end() && found->second->canPurchase() ? found->second : nullptr;
}

std::vector<SpecialOfferProduct> pick(SpecialOfferType type) {
    std::vector<SpecialOfferProduct> picked;
    for (auto& offer : SpecialOffer::read(*LocalSettingData::current())) {
        if (offer.type != type || !offer.isValid()) continue;
        WeightPicker<const SpecialOfferProduct*> picker;
        for (auto& product : offer.products)
            if (forSale(product.productId)) picker.Add(product.weight, &product);
        // With nothing for sale, or only weights that add up to less than 1, there is nothing to
        // draw.
        if (picker.totalWeight < 1) continue;
        auto& product = *picker.GetRandomElement(World::current().service<Random>());
        // Two offers may draw the same product. The earlier one stays, which is the one with the
        // lower priority number, as read() has sorted them.
        if (!std::ranges::count(picked, product.productId, &SpecialOfferProduct::productId)) picked.push_back(product);
    }
    return picked;
}

bool isInTheWay(SpecialOfferType type) {
    if (!screenStands()) return true;
    auto* popup = PopupZManager::getLatestPopup();
    // A hero upgrade offer may come over the hero's option popup; for other types an open popup is
    // in the way.
    return popup && !(type == SpecialOfferType::HeroUpgrade && popup->popupName == PopupName::POPUP_HERO_OPTION);
}

Routine offer(SpecialOfferProduct picked, PaymentProduct product) {
    if (co_await SpecialOfferPopupController::Ask(picked, product) != PopupButton::CENTER) co_return;
    if (picked.showInfo && co_await ProductInfoPopupController::Ask(product) != PopupButton::RIGHT) co_return;
    auto purchase = co_await PurchaseZManager::GetInstance().buyPaymentProduct(product);
    if (purchase) co_await showBought(purchase, product);
    if (purchase.end != Purchase::End::Declined) co_await update(); // it may have been bought elsewhere
}

Routine run(SpecialOfferType type) {
    int number = ++offers().run;
    auto& counted = SpecialOfferZManager::GetInstance().running;
    ++counted;
    // Counts down on every way out, also when a newer run ends this one early.
    AtEnd over([&counted] { --counted; });
    // pick() leaves out what isn't for sale, so it has to wait for the products.
    if (offers().fetching.running()) co_await offers().fetching;
    for (auto& picked : pick(type)) {
        co_await until([type] { return !isInTheWay(type); });
        // Looked at after the wait, in which a newer run may have begun: run 4 finds the number at
        // 5 and gives up its remaining picks.
        if (number != offers().run) co_return;
        // Asked again, since the offer before may have led to a purchase or a new fetch.
        if (auto product = forSale(picked.productId)) co_await offer(picked, product);
    }
}

// Initialising this constant sets both hooks at the start of the program; nothing has to call into
// this code for that.
const bool connected = (SpecialOfferZManager::runOffers = run, SpecialOfferZManager::fetchOffers = update, true);
} // namespace
