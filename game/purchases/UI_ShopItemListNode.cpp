/*
 * Fills one row of the shop's list, either with a product sold for money or with the entry that
 * leads to the card page. Both ways first unlock the row and then set what differs. The price
 * comes from the phone's store, while the product itself decides whether it can still be bought.
 */
#include "game/purchases/UI_ShopItemListNode.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/net/UIAtlasManager.h"
#include "game/purchases/PurchaseZManager.h"

#include <fmt/format.h>

COMPONENT(UI_ShopItemListNode)

void UI_ShopItemListNode::show(std::shared_ptr<const ShopPaymentProduct> product) {
    payment = std::move(product);
    setLocked(false);
    std::string name = localised(payment->name);
    // The bonus credit is added to the name in colour, and nothing is added when it is zero or
    // absent.
    if (int bonus = payment->saleReward.TryGetCredit().value_or(0))
        name += fmt::format(" [b][E4D647]+{} {}[-][/b]", grouped(bonus), localised("[[common_credit]]"));
    itemNameLabel->setText(name);
    std::string price = PurchaseZManager::priceOf(payment->product_ID);
    itemPriceLabel->setText(price);
    UIAtlasManager::SetSprite(payment->iconKey(), *limitedIconBg);
    // Any limit other than 0 brings up the marks for limited products.
    bool once = payment->overall.limit != 0;
    limitedPurchaseSprite->setActive(once);
    limitedProductBg->object().setActive(once);
    UIAtlasManager::SetSprite(payment->btnNormalKey(), *limitedProductBg);

    bool forSale = payment->canPurchase();
    // Has to follow setLocked(false), which makes the button touchable even for a product that is
    // sold out.
    productBtn->setTouchable(forSale);
    buyBtn->setActive(forSale);
    mycardNameLabel->object().setActive(!forSale);
    // The price stands in brackets after the text, or is left out with its brackets if the store
    // doesn't know it.
    mycardNameLabel->setText(localised("[[shop_sold_out]]") + (price.empty() ? "" : fmt::format(" ({})", price)));
}

void UI_ShopItemListNode::showCard() {
    // Drops the product shown before, so the row no longer holds one that could be bought.
    payment.reset();
    setLocked(false);
    itemNameLabel->setText(localised("[[common_go_mycard_url]]"));
    limitedIconBg->setSprite("ui", "letter");
    buyBtn->setActive(false);
}

// Exactly one of the two objects is visible, and a locked row doesn't react to touch.
void UI_ShopItemListNode::setLocked(bool locked) {
    lockedObj->setActive(locked);
    unlockedObj->setActive(!locked);
    productBtn->setTouchable(!locked);
}
