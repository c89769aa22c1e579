/*
 * Declares the popup that puts a single special offer to the player; Ask() creates it, and the
 * caller awaits the button that was pressed.
 */
#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/features/shop/ShopBanners.h"
#include "game/features/shop/SpecialOffer.h"
#include "game/ui/PopupBaseControllerV2.h"

// An offer at the right moment. CENTER: the player wants it.
class SpecialOfferPopupController : public PopupBaseControllerV2 {
public:
    static PopupAnswer Ask(const SpecialOfferProduct& offer, IProductPtr product);

    SpecialOfferProduct specialOfferProduct;
    // Set by Ask() and read without a check when the popup is shown, so it can't be null.
    IProductPtr product;
    Ref<Label> nameLabel, priceLabel, originalPriceLabel;
    Ref<Sprite> bannerTexture;
    Ref<Grid> rewardGrid;
    Ref<Object> original;
    FIELDS(SpecialOfferPopupController, PopupBaseControllerV2, nameLabel, priceLabel, originalPriceLabel, bannerTexture,
           rewardGrid, original)

protected:
    void showPopUp() override;

private:
    void showPicture();
};
