#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/features/shop/ShopBanners.h"
#include "game/ui/widgets/CountDown.h"

// A banner that sells: what it is, its price, and why it can't be had now
class UI_ShopProductBaseNode : public Component {
public:
    void show(IProductPtr product); // null: a closed place

    IProductPtr product;
    Ref<Object> body, lockedObj, soldOut;
    Ref<TouchArea> productBtn;
    Ref<Sprite> banner, plate, creditSprite;
    Ref<Label> nameLabel, priceLabel, reasonLabel;
    OptionalRef<Label> descriptionLabel; // only on large ones
    Ref<CountDown> timeContainer;
    FIELDS(UI_ShopProductBaseNode, NoFields, body, lockedObj, soldOut, productBtn, banner, plate, creditSprite,
           nameLabel, priceLabel, reasonLabel, descriptionLabel, timeContainer)

private:
    void showPrice();
    void showState();
};
