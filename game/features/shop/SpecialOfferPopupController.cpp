#include "game/features/shop/SpecialOfferPopupController.h"

#include "game/features/shop/ProductInfoRows.h"
#include "game/net/UIAtlasManager.h"
#include "game/purchases/PurchaseZManager.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/WidgetHelper.h"

COMPONENT(SpecialOfferPopupController)

PopupAnswer SpecialOfferPopupController::Ask(const SpecialOfferProduct& offer, IProductPtr product) {
    auto* popup = PopupZManager::Create<SpecialOfferPopupController>("SpecialOfferPopup");
    if (!popup) return PopupAnswer::none();
    popup->popupName = PopupName::POPUP_SPECIALOFFER;
    popup->specialOfferProduct = offer;
    popup->product = std::move(product);
    return PopupZManager::ShowOnce(*popup);
}

void SpecialOfferPopupController::showPopUp() {
    if (auto frame = bannerTexture->size(); UIAtlasManager::SetSprite(specialOfferProduct.assetKey, *bannerTexture)) {
        bannerTexture->takeNaturalSize();
        auto size = bannerTexture->size();
        bannerTexture->setSize(size * std::min(frame.x / size.x, frame.y / size.y));
    }
    showRewards(*rewardGrid, *product);
    auto price = [](Label& label, const std::string& productId, const std::optional<Dict>& style) {
        label.setText(PurchaseZManager::priceOf(productId));
        if (style && !style->empty()) WidgetHelper::setLabelStyle(label, *style);
    };
    price(*priceLabel, product->product_ID, specialOfferProduct.price);
    priceLabel->object().setActive(specialOfferProduct.price.has_value());
    auto before = product->originalProductId();
    original->setActive(!before.empty() && specialOfferProduct.originalPrice);
    price(*originalPriceLabel, before, specialOfferProduct.originalPrice);
}
