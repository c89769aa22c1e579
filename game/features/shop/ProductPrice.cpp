#include "game/features/shop/ProductPrice.h"

#include "game/model/User.h"
#include "game/purchases/PurchaseZManager.h"

ProductPrice ProductPrice::of(const IProduct& product) {
    auto* sold = dynamic_cast<const ShopProduct*>(&product);
    if (!sold) return {Kind::Money, 0, PurchaseZManager::priceOf(product.product_ID)};
    if (int credit = sold->credit(); credit > 0) return {Kind::Credit, credit, std::to_string(credit)};
    if (int coin = sold->coin(); coin > 0) return {Kind::Coin, coin, std::to_string(coin)};
    return {};
}

bool ProductPrice::affordable() const {
    auto user = User::current();
    return (kind != Kind::Credit || user->credit >= amount) && (kind != Kind::Coin || user->coin >= amount);
}
