#pragma once
#include "game/purchases/ShopRequests.h"

// The requests around a purchase for money

// Products of a kind, or the featured ones of it; or those that the store knows by these ids
Request<ShopPaymentProductList> ActionPaymentProductList(PaymentProductType type, PaymentStore store,
                                                         bool feature = false);
Request<ShopPaymentProductList> ActionPaymentProductList(PaymentStore store, const std::vector<std::string>& productIds,
                                                         bool showLoading = true);

struct PaymentOrder {
    std::string payLoad, product_id; // what the store is to be told, and what it is to sell
};
Request<PaymentOrder> ActionGetPayLoad(const std::string& paymentProductId);
Request<void> ActionRemovePayLoad(const std::string& payLoad);

// What the store says that was paid for. The reply credits it to whoever ordered it.
struct CreditedPayment {
    std::optional<ResponseParserHelper::GivenReward> given; // none: another player of this device got it
    std::string price;                                      // in dollars
};
Request<CreditedPayment> ActionVerifyReceipt(PaymentStore store, const std::string& productId,
                                             const std::string& receipt, const std::string& signature);
