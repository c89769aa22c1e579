/*
 * Registers the server's products with the billing service and connects to the store. The
 * listeners sit in a World service, so repeated launches don't add them again; a successful
 * connection sets off the retrieval of the products, and failures are logged or reported without
 * reaching the caller.
 */
#include "game/launch/StoreConnection.h"

#include "engine/base/Log.h"
#include "engine/device/Billing.h"
#include "engine/device/Reporting.h"
#include "game/model/Entries.h"

namespace {
struct StoreListener { // one for the whole run, however often the game starts anew
    StoreListener() {
        auto& billing = Billing::GetInstance();
        billing.connected.add([&billing](const BillingResult& result) {
            if (result.success)
                billing.retrieveProducts();
            else
                logError("the store can't be reached: {}", result.message);
        });
        billing.productsRetrieved.add([](const BillingResult& result) {
            if (!result.success)
                Reporting::GetInstance().event(
                    "", "IAB Fail", fmt::format("OnRetriveProductsFinised fail: {} {}", result.code, result.message),
                    0);
        });
    }
};
} // namespace

void connectStore(const List& products) {
    auto& billing = Billing::GetInstance();
    for (auto& product : products)
        if (product.is_object())
            if (auto id = textAt(product.get_object(), "product_id")) billing.addProduct(*id);
    // This looks at everything billing holds, so products from an earlier launch count even if the
    // present list is empty.
    if (billing.products.empty()) return;
    // The listeners have to exist before connect(), or its result could arrive unheard.
    World::current().service<StoreListener>();
    billing.connect({}); // a store that checks a key brings it along
}
