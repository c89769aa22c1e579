#pragma once
#include "engine/base/Log.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/ShopProduct.h"
#include "game/net/Request.h"

#include <optional>

// What is for sale now, and the request that buys it for credit, coins or items

template <class Product> std::vector<std::shared_ptr<const Product>> productsOf(const List& source) {
    std::vector<std::shared_ptr<const Product>> products;
    for (auto& entry : source) {
        try {
            products.push_back(std::make_shared<const Product>(entry.as_object()));
        } catch (const std::exception& error) { // it doesn't take the others along, nor what has just been bought
            logError("a product is malformed: {}", error.what());
        }
    }
    return products;
}

// Which products a reply should bring: those of a kind, or the featured ones
struct ProductSection {
    ShopProductType type = ShopProductType::None;
    bool featured = false;
};
struct BoughtProduct {
    ResponseParserHelper::GivenReward given;
    std::optional<ShopProductList> products; // those asked for; none if the reply has none
};
Request<BoughtProduct> ActionBuyProduct(const ShopProduct& product, int quantity = 1, ProductSection section = {});

struct ProductLists {
    ShopProductList shopProducts;
    ShopPaymentProductList paymentProducts;
};
enum class PaymentStore { Apple = 1, Google };
Request<ProductLists> ActionGetShopProductList(ShopProductType type);
Request<ProductLists> ActionGetShopProductList(ShopProductType type, PaymentStore store, PaymentProductType paymentType,
                                               bool showLoading = true);
Request<ProductLists> ActionFeaturedProductList(PaymentStore store);
