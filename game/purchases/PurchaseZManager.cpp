/*
 * Sells one product at a time through the phone's store and has the server credit whatever the
 * store holds. A purchase gets an order if the store uses them, asks the store, sleeps until the
 * billing signal fills _answer, then settles. Settling walks through the held receipts one after
 * another: the server verifies a receipt, and then the store is told to consume it. The results
 * land in _credited and _creditedToOthers, where the waiting purchase looks up its own product.
 * Sales that turn up with no purchase waiting take the same way through settle.
 */
#include "game/purchases/PurchaseZManager.h"

#include "engine/device/Reporting.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/SoundZManager.h"

namespace {
// The prefix tells the two stores apart: a failure is reported as "IAB Fail" with Google and as
// "IAP Fail" with Apple.
void report(const std::string& end, const std::string& label) {
    std::string store = PurchaseZManager::store() == PaymentStore::Google ? "IAB " : "IAP ";
    Reporting::GetInstance().event("", store + end, label, 0);
}

// Whether the server has said no to this very receipt. Anything else may be asked again.
bool isRefused(const RequestFailure& failure) {
    // These codes don't count as a verdict on the receipt. A refusal with "100002" leaves the
    // purchase in the store for another try, while one with a code outside the list lets credit
    // consume it.
    constexpr std::string_view general[] = {"100000", "100001", "100002", "100003"};
    return failure.kind == RequestFailure::Kind::Refused && !std::ranges::count(general, failure.code);
}
} // namespace

PurchaseZManager::PurchaseZManager() {
    Billing::GetInstance().purchased.add([this](const BillingResult& result) {
        // Must be worked out before _answer is set, or the answer would never look expected. A
        // second answer within the same purchase is unexpected too and starts a settling of its
        // own.
        bool expected = isPurchasing() && !_answer;
        _answer = result;
        _answered.wakeAll();
        if (!expected && User::current()->account_id) settle(); // sold after the game had given up waiting
    });
}

PaymentStore PurchaseZManager::store() {
    return Billing::GetInstance().hasOrders() ? PaymentStore::Google : PaymentStore::Apple;
}
std::string PurchaseZManager::priceOf(const std::string& productId) {
    auto& products = Billing::GetInstance().products;
    auto product = products.find(productId);
    return product == products.end() ? std::string() : product->second.price;
}

Awaited<Purchase> PurchaseZManager::buyPaymentProduct(std::shared_ptr<const ShopPaymentProduct> product) {
    if (isPurchasing()) return {};
    // isPurchasing looks at _buying, so the run has to be kept here for the guard above to work.
    return _buying = Awaited(buy(std::move(product)));
}

// Asks the store, settles, and judges by what was credited, not by the store's word alone. Each
// failure before the store is asked ends as Over.
Returning<Purchase> PurchaseZManager::buy(std::shared_ptr<const ShopPaymentProduct> product) {
    if (!product->canPurchase()) {
        co_await GeneralPopupController::Tell("[[popup_cannot_buy]]");
        co_return {};
    }
    auto& billing = Billing::GetInstance();
    if (!billing.isLoaded()) co_return {};
    // For a store without orders this stands as it is: no payload, and the product's own id.
    PaymentOrder order{{}, product->product_ID};
    if (billing.hasOrders()) {
        auto made = co_await ServerConnection::GetInstance().ask(ActionGetPayLoad(product->payment_product_ID));
        if (!made) co_return {};
        order = std::move(*made);
    }
    BillingResult sold;
    bool credited = false;
    do {
        // Both records are emptied for each try, so that a credit from an earlier purchase can't
        // pass for this one.
        _credited.clear();
        _creditedToOthers.clear();
        // Has to be cleared before the store is asked, or the wait below would end at once with
        // the previous answer.
        _answer.reset();
        billing.purchase(order.product_id, order.payLoad);
        while (!_answer) co_await _answered;
        sold = *_answer;

        // The store refuses what it still holds from before. That is credited now too, and the order withdrawn only
        // then. If another player of this device had paid for it, the store has this one's money still to ask for.
        co_await settle();
        // Looked up by the id the store was asked to sell, which may come from the order. A
        // refused sale can still be credited here if an earlier receipt for the same product was
        // held.
        credited = _credited.contains(order.product_id);
    } while (!sold.success && !credited && _creditedToOthers.contains(order.product_id));
    if (!sold.success) co_await withdraw(sold);
    // Credited means Bought, even if the store refused. Paid but not credited is Over: after a
    // lost reply the receipt stays in the store for a later settle. Refused and not credited is
    // Declined.
    if (credited) co_return {Purchase::End::Bought, _credited[order.product_id], {}};
    co_return {sold.success ? Purchase::End::Over : Purchase::End::Declined, {}, {}};
}

// Takes the result by value, so the copy, and the reference to its product id, last across the
// wait for the server.
Routine PurchaseZManager::withdraw(BillingResult refused) {
    auto& product = refused.purchase.productId;
    // store() names Apple just when billing has no orders, so there is none to remove.
    if (store() == PaymentStore::Apple) co_return report("Fail", product);
    report("Fail", fmt::format("OnProductPurchased fail: {} {}", product, refused.message));
    co_await ServerConnection::GetInstance().send(ActionRemovePayLoad(refused.purchase.payload));
}

RoutineHandle PurchaseZManager::settle() {
    // Forgets which receipts were tried, so those the server couldn't be asked about get another
    // chance. A run already under way goes on with the emptied set and is shared, so two runs
    // never credit side by side.
    _open.clear();
    if (!_settling.running()) _settling = World::current().start(creditWhatIsHeld());
    return _settling;
}

// Reads the store's list anew after each receipt, so a sale that arrives meanwhile is included.
// Receipts in _open are passed over, which lets the loop end even if the server can't be reached
// and they stay held.
Routine PurchaseZManager::creditWhatIsHeld() {
    auto next = [this] {
        auto held = Billing::GetInstance().stillHeld();
        auto open = std::ranges::find_if(held, [this](auto& one) { return !_open.contains(one.data); });
        return open == held.end() ? std::nullopt : std::optional(*open);
    };
    while (auto purchase = next()) co_await credit(*purchase);
}

// Only the server's answer to this receipt takes it from the store.
Routine PurchaseZManager::credit(StorePurchase held) {
    _open.insert(held.data);
    // Noted before the request, because the purchase may have ended by the time the reply comes.
    // It decides whether loading is shown and who tells the player about a refusal.
    bool awaited = isPurchasing();
    auto request = ActionVerifyReceipt(store(), held.productId, held.data, held.signature);
    request.showLoading = awaited;
    auto verified = co_await ServerConnection::GetInstance().ask(std::move(request),
                                                                 awaited ? IfRefused::Tell : IfRefused::HandBack);
    // No verdict yet: the store keeps the purchase, and a later settle asks again.
    if (!verified && !isRefused(verified.failure)) co_return;
    // Reached after a credit and after a final refusal. Without it a refused receipt would be sent
    // again at each settle.
    Billing::GetInstance().consume(held);
    if (!verified) {
        report("Fail", fmt::format("{} | {}", held.productId, verified.failure.message));
        // With a purchase waiting, the request itself was sent with IfRefused::Tell, so a popup
        // here would say it twice.
        if (!awaited) GeneralPopupController::Tell(verified.failure.message);
        co_return;
    }
    if (verified->given)
        _credited[held.productId] = *verified->given;
    else
        _creditedToOthers.insert(held.productId);
    report("Success", held.productId);
    ShopManager::GetInstance().sold();
    SpecialOfferZManager::GetInstance().updateSpecialOffers(); // what can be had only once isn't offered again
    if (!verified->price.empty())
        Reporting::GetInstance().attribute(
            "af_purchase", {{"af_currency", "USD"}, {"af_revenue", verified->price}, {"af_quantity", "1"}});
    // Silent if the reward went to another player of this device.
    if (verified->given) SoundZManager::Play("#sfx_1014");
}
