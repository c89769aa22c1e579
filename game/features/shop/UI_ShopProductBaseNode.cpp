/*
 * Draws one shop banner from a product, or a closed place if there is none. show() fills in the
 * fixed parts and the price, then showState() decides whether the banner is covered as
 * unavailable. The end of the countdown calls showState() again, so an open page follows without a
 * reload.
 */
#include "game/features/shop/UI_ShopProductBaseNode.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/features/shop/ProductPrice.h"
#include "game/model/Entries.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/WidgetHelper.h"

COMPONENT(UI_ShopProductBaseNode)

namespace {
// Asked only when the product can't be bought. The order decides which reason wins: with both the
// overall and the daily limit reached it says sold out, as tomorrow won't help. An end of 0 is no
// end.
std::string_view whyNot(const IProduct& product) {
    auto end = product.since_create_end_ts;
    if (product.overall.reached()) return "[[shop_sold_out]]";
    if (end && end < DateTimeHelper::getCurrentTimeStamp()) return "[[shop_over]]";
    if (product.daily.reached()) return "[[shop_again_tomorrow]]";
    if (!product.isVisible()) return "[[shop_sold_out]]";
    return product.isSubscription() || product.hasRewardBuff() ? "[[shop_running]]" : "[[shop_over]]";
}
} // namespace

void UI_ShopProductBaseNode::show(IProductPtr shown) {
    product = std::move(shown);
    body->setActive(product != nullptr);
    lockedObj->setActive(!product);
    // What follows reads the product, so a closed place stops here.
    if (!product) return;
    UIAtlasManager::SetSprite(product->assetKey(), *banner);
    nameLabel->setText(localised(product->name));
    if (descriptionLabel) descriptionLabel->setText(localised(product->description));
    for (auto& label : product->labels())
        if (label.is_object())
            WidgetHelper::setLabelStyle(PoolHelper::Spawn<Label>(PoolType::UI, "ShopLabel", body.get()),
                                        label.get_object());
    showPrice();
    timeContainer->object().setActive(product->isTimeLimited());
    timeContainer->over.add(this, [this] { showState(); });
    timeContainer->through(product->since_create_end_ts);
    showState();
}

void UI_ShopProductBaseNode::showPrice() {
    auto price = ProductPrice::of(*product);
    price.show(*priceLabel, *creditSprite, plate->object().position().x, plate->size().x - 40);
    auto& wanted = objectAt(product->extraDict, "price");
    if (wanted.empty()) return;
    auto place = priceLabel->object().position();
    // The label's own place goes in first and the wanted keys overwrite it: a style that gives
    // only y keeps the x from before.
    Dict style{{"x", static_cast<int>(place.x)}, {"y", static_cast<int>(place.y)}}; // unless it says otherwise
    for (auto& [key, value] : wanted) style[key] = value;
    WidgetHelper::setLabelStyle(*priceLabel, style);
}

void UI_ShopProductBaseNode::showState() {
    // Sets the cover both ways, so a banner that can be bought again loses it.
    bool forSale = product->canPurchase();
    soldOut->setActive(!forSale);
    if (!forSale) reasonLabel->setText(localised(whyNot(*product)));
}
