/*
 * Builds the popup for one offer and fills it when it is shown. Ask() hands over the offer and its
 * product before ShowOnce(), because showPopUp() reads both: first for the picture and the words
 * below it, then for the rewards and the two prices.
 */
#include "game/features/shop/SpecialOfferPopupController.h"

#include "engine/text/TextStore.h"
#include "game/features/shop/ProductInfoRows.h"
#include "game/net/UIAtlasManager.h"
#include "game/purchases/PurchaseZManager.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/WidgetHelper.h"

COMPONENT(SpecialOfferPopupController)

PopupAnswer SpecialOfferPopupController::Ask(const SpecialOfferProduct& offer, IProductPtr product) {
    auto& popup = PopupZManager::Create<SpecialOfferPopupController>("SpecialOfferPopup");
    popup.popupName = PopupName::POPUP_SPECIALOFFER;
    popup.specialOfferProduct = offer;
    popup.product = std::move(product);
    return PopupZManager::ShowOnce(popup);
}

void SpecialOfferPopupController::showPopUp() {
    showPicture();
    showRewards(*rewardGrid, *product);
    auto price = [](Label& label, const std::string& productId, const std::optional<Dict>& style) {
        label.setText(PurchaseZManager::priceOf(productId));
        if (style && !style->empty()) WidgetHelper::setLabelStyle(label, *style);
    };
    price(*priceLabel, product->product_ID, specialOfferProduct.price);
    priceLabel->object().setActive(specialOfferProduct.price.has_value());
    auto before = product->originalProductId();
    // The old price needs both a product to take it from and a style. An empty style is enough:
    // the label shows and keeps its own look.
    original->setActive(!before.empty() && specialOfferProduct.originalPrice);
    price(*originalPriceLabel, before, specialOfferProduct.originalPrice);
}

// A picture that leaves room below it leaves it to the product's own words.
void SpecialOfferPopupController::showPicture() {
    // Taken first, as takeNaturalSize() changes the size that serves as the frame.
    auto frame = bannerTexture->size();
    if (UIAtlasManager::SetSprite(specialOfferProduct.assetKey, *bannerTexture)) {
        bannerTexture->takeNaturalSize();
        auto size = bannerTexture->size();
        // The smaller ratio keeps the whole picture inside the frame: 1200 by 400 in a frame of
        // 600 by 400 is halved to 600 by 200. That leaves a room of 100 below, and the label's
        // centre lies 150 under the middle.
        bannerTexture->setSize(size * std::min(frame.x / size.x, frame.y / size.y));
    }
    float room = (frame.y - bannerTexture->size().y) / 2, middle = bannerTexture->object().position().y;
    nameLabel->object().setActive(room >= 40);
    nameLabel->object().setPosition({0, middle - frame.y / 2 + room / 2, 0});
    nameLabel->setSize({nameLabel->size().x, room});
    std::string text = localised(product->name);
    if (!product->description.empty()) text += "\n" + localised(product->description);
    nameLabel->setText(text);
}
