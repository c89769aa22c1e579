/*
 * Level packages are offered as nodes, each holding one product, in a popup that sells the
 * selected one. A tap on a node goes to select(), and the buy button starts buying() for that
 * node's product.
 */
#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Sprite.h"
#include "game/features/shop/ShopBanners.h"
#include "game/ui/PopupBaseControllerV2.h"
#include "game/ui/widgets/CountDown.h"
#include "game/ui/widgets/Pager.h"

// A package: its level, and how long it stays
class UI_LevelUpPackageNode : public Component {
public:
    void init(IProductPtr package);
    void setSelected(bool selected);
    // Judged against the clock at each call, so the answer can change without a new init().
    bool isExpired() const;

    // Comes from init() and not from FIELDS. isExpired() reads through it, so init() has to be
    // first.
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

    Ref<Sprite> bannerTexture, creditSprite;
    Ref<Label> nameLabel, priceLabel;
    Ref<Pager> pager;
    Ref<Grid> rewardGrid;
    Ref<TouchArea> buyButton;
    FIELDS(LevelUpPackagePopupController, PopupBaseControllerV2, bannerTexture, creditSprite, nameLabel, priceLabel,
           pager, rewardGrid, buyButton)
    OPERATIONS(LevelUpPackagePopupController, PopupBaseControllerV2, onBuyBtnClick)

protected:
    void init() override;
    void showPopUp() override { show(); }

private:
    void show();
    void select(UI_LevelUpPackageNode& node);
    void updateBuyBtn();
    Routine buying();
    // Empty until the first select(); until then the buy button cannot be touched and buying()
    // ends at once.
    Ref<UI_LevelUpPackageNode> _selectedNode;
};
