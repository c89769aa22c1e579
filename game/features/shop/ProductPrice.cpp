/*
 * Works out what a price button says and whether the player can pay. Any product that isn't a
 * ShopProduct is sold for money, so its text comes from the store and it counts as affordable. The
 * others are priced by their requirements.
 */
#include "game/features/shop/ProductPrice.h"

#include "game/core/NumberText.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Price.h"
#include "game/purchases/PurchaseZManager.h"

ProductPrice ProductPrice::of(const IProduct& product) {
    auto* sold = dynamic_cast<const ShopProduct*>(&product);
    if (!sold) return {PurchaseZManager::priceOf(product.product_ID)};
    auto price = Price::of(sold->requirementDict);
    // The first match wins: crystals, then coins, then the first item the local list knows.
    if (price.credit > 0) return {grouped(price.credit), "ui", "icon_credit"};
    if (price.coin > 0) return {grouped(price.coin), "ui", "icon_coin"};
    for (auto& [id, quantity] : price.items)
        if (auto item = LocalSettingData::current()->itemList.find(id))
            return {std::to_string(quantity), "icons", item->asset_key + "-icon"};
    return {};
}

void ProductPrice::show(Label& amount, Sprite& sign, float middle, float width) const {
    amount.setText(text);
    sign.object().setActive(!sprite.empty());
    if (!sprite.empty()) {
        sign.setSprite(atlas, sprite);
        // With a sign the label keeps its place and width; only money is moved to the middle.
        return;
    }
    amount.object().setPosition({middle, amount.object().position().y, 0});
    amount.setSize({width, amount.size().y});
}

bool isAffordable(const IProduct& product) {
    auto* sold = dynamic_cast<const ShopProduct*>(&product);
    return !sold || Price::of(sold->requirementDict).affordable();
}
