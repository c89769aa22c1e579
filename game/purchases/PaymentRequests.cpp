/*
 * Builds the requests around a purchase for money and reads their replies: the products on offer,
 * the order that comes before a sale, its withdrawal, and the check of the store's receipt. Each
 * function returns a Request made of an action name, its fields and a reader for the reply; the
 * caller does the sending. The reader for the receipt also updates the account's record, so the
 * crediting happens while the reply is read.
 */
#include "game/purchases/PaymentRequests.h"

#include "game/model/Entries.h"
#include "game/net/ActionName.h"

#include <boost/json/serialize.hpp>

using boost::json::serialize;

namespace {
// The filter travels as JSON text under "i", and the products are read back from "pp" inside the
// reply's own "i". productsOf logs and skips an entry it can't read.
Request<ShopPaymentProductList> paymentProducts(Dict filter, bool showLoading) {
    return {ActionName::ACTION_GET_PAYMENT_PRODUCT,
            {{"i", serialize(Dict{{"pp", std::move(filter)}})}},
            [](const Dict& reply) { return productsOf<ShopPaymentProduct>(listAt(objectAt(reply, "i"), "pp")); },
            showLoading};
}
} // namespace

Request<ShopPaymentProductList> ActionPaymentProductList(PaymentProductType type, PaymentStore store, bool feature) {
    Dict filter{{"y", static_cast<int>(type)}, {"s", static_cast<int>(store)}};
    // The key is left out altogether unless featured products are wanted.
    if (feature) filter["f"] = 1;
    return paymentProducts(std::move(filter), true);
}
Request<ShopPaymentProductList> ActionPaymentProductList(PaymentStore store, const std::vector<std::string>& productIds,
                                                         bool showLoading) {
    return paymentProducts({{"s", static_cast<int>(store)}, {"g", List(productIds.begin(), productIds.end())}},
                           showLoading);
}

Request<PaymentOrder> ActionGetPayLoad(const std::string& paymentProductId) {
    return {ActionName::ACTION_GET_PAY_LOAD, {{"c", "p"}, {"a", "p"}, {"k", paymentProductId}}, [](const Dict& reply) {
                PaymentOrder order;
                readEntries(reply, "payment_payload", order.payLoad, "product_id", order.product_id);
                return order;
            }};
}
Request<void> ActionRemovePayLoad(const std::string& payLoad) {
    return {ActionName::ACTION_REMOVE_PAY_LOAD, {{"c", "p"}, {"a", "d"}, {"p", payLoad}}, [](const Dict&) {}};
}

Request<CreditedPayment> ActionVerifyReceipt(PaymentStore store, const std::string& productId,
                                             const std::string& receipt, const std::string& signature) {
    Dict fields{{"c", "p"},     {"a", "v"},       {"m", static_cast<int>(store)}, {"p", productId},
                {"r", receipt}, {"s", signature}, {"i", R"({"us":[]})"}};
    return {ActionName::ACTION_VERIFY_RECEIPT, std::move(fields), [](const Dict& reply) {
                // The reward is taken first, then the records under "i" are updated. A reply
                // without "ref_price" gives an empty price, which keeps the sale out of the
                // revenue report.
                CreditedPayment credited{ResponseParserHelper::updateReward(reply),
                                         textAt(reply, "ref_price").value_or("")};
                ResponseParserHelper::update(objectAt(reply, "i"));
                return credited;
            }};
}
