#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Sprite.h"
#include "game/features/shop/ShopBanners.h"
#include "game/ui/PopupBaseControllerV2.h"
#include "game/ui/widgets/CountDown.h"

// One row of what a product holds
struct RewardLine {
    HeroDataPtr hero; // or
    ItemPtr item;     // or an amount of something else
    std::string_view key;
    int quantity = 1;
    bool perDay = false;
};
std::vector<RewardLine> rewardLines(const IProduct& product);

// What a product holds, before the player pays. RIGHT: he buys it. CENTER: he needs crystals first.
class ProductInfoPopupController : public PopupBaseControllerV2 {
public:
    static PopupAnswer Ask(IProductPtr product);
    void onInfoPress(bool pressed);

    IProductPtr product;
    Ref<Label> popupTitle, priceLabel, noteLabel, bubbleLabel;
    Ref<Sprite> creditSprite, windowSprite;
    Ref<ScrollView> scrollView;
    Ref<Table> tableView;
    Ref<TouchArea> rightButton, infoButton;
    Ref<CountDown> timeContainer;
    Ref<Widget> bubbleContainer, ribbon;
    Ref<Object> crystalsButton;
    FIELDS(ProductInfoPopupController, PopupBaseControllerV2, popupTitle, priceLabel, noteLabel, bubbleLabel,
           creditSprite, windowSprite, scrollView, tableView, rightButton, infoButton, timeContainer, bubbleContainer,
           ribbon, crystalsButton)

protected:
    void init() override;
    void showPopUp() override;

private:
    void showRows();
    void showPrice();
    void layOut();
};
