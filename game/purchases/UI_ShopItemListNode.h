#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/model/ShopProduct.h"

// Crystals for money: one product, the way to pay by card, or a place that is still free
class UI_ShopItemListNode : public Component {
public:
    void show(std::shared_ptr<const ShopPaymentProduct> product);
    void showCard();
    void setLocked(bool locked);

    std::shared_ptr<const ShopPaymentProduct> payment; // none in other cells
    Ref<TouchArea> productBtn;
    Ref<Object> lockedObj, unlockedObj, buyBtn, limitedPurchaseSprite;
    Ref<Sprite> productBg, limitedProductBg, limitedIconBg;
    Ref<Label> itemNameLabel, itemPriceLabel, mycardNameLabel;
    FIELDS(UI_ShopItemListNode, NoFields, productBtn, lockedObj, unlockedObj, buyBtn, limitedPurchaseSprite, productBg,
           limitedProductBg, limitedIconBg, itemNameLabel, itemPriceLabel, mycardNameLabel)
};
