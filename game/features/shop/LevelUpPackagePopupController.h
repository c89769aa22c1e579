#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Sprite.h"
#include "game/features/shop/ShopBanners.h"
#include "game/ui/PopupBaseControllerV2.h"
#include "game/ui/widgets/CountDown.h"
#include "game/ui/widgets/UIBetterCenterOnChild.h"
#include "game/ui/widgets/UIBetterGrid.h"
#include "game/ui/widgets/UI_PageControl.h"

// A package: its level, and how long it stays
class UI_LevelUpPackageNode : public Component {
public:
    void init(IProductPtr package);
    void setSelected(bool selected);
    bool isExpired() const;

    IProductPtr iProduct;
    Ref<TouchArea> button;
    Ref<Label> levelLabel;
    Ref<Sprite> iconTexture;
    Ref<Object> lockedSprite, selectedFrame;
    Ref<CountDown> timeContainer;
    FIELDS(UI_LevelUpPackageNode, NoFields, button, levelLabel, iconTexture, lockedSprite, selectedFrame, timeContainer)
};

// The packages of the player's levels, three on a page
class LevelUpPackagePopupController : public PopupBaseControllerV2 {
public:
    void onBuyBtnClick() { start(buying()); }
    void onLeftArrowClick() { turnPage(-1); }
    void onRightArrowClick() { turnPage(1); }

    Ref<Sprite> bannerTexture, creditSprite;
    Ref<Label> nameLabel, priceLabel;
    Ref<UIBetterGrid> uiGrid;
    Ref<Grid> rewardGrid;
    Ref<ScrollView> scrollView;
    Ref<UIBetterCenterOnChild> centerOnChild;
    Ref<UI_PageControl> pageControl;
    Ref<Object> scrollLeftBtn, scrollRightBtn;
    Ref<TouchArea> buyButton;
    FIELDS(LevelUpPackagePopupController, PopupBaseControllerV2, bannerTexture, creditSprite, nameLabel, priceLabel,
           uiGrid, rewardGrid, scrollView, centerOnChild, pageControl, scrollLeftBtn, scrollRightBtn, buyButton)
    OPERATIONS(LevelUpPackagePopupController, PopupBaseControllerV2, onBuyBtnClick, onLeftArrowClick, onRightArrowClick)

protected:
    void init() override;
    void showPopUp() override { show(); }

private:
    void show();
    void select(UI_LevelUpPackageNode& node);
    void updateBuyBtn();
    void showPage(int page);
    void turnPage(int way);
    Routine buying();
    Ref<UI_LevelUpPackageNode> _selectedNode;
};
