#pragma once
#include "game/heroes/HeroDetailPopupController.h"
#include "game/heroes/ItemTipsPopupController.h"

// A way for a hero to grow, or to leave. Closed it says why: a word on the tile, a sentence while it is held.
class GrowthTile : public Component {
public:
    void show(bool open, std::string reason = {}, std::string sentence = {});

    Ref<TouchArea> reason;
    Ref<Label> reasonLabel;
    FIELDS(GrowthTile, NoFields, reason, reasonLabel)

protected:
    void onCreated() override;

private:
    std::string _sentence;
};

// One of the player's own heroes: he grows, is locked and says goodbye here.
class HeroOptionPopupController : public HeroDetailPopupController {
public:
    static HeroOptionPopupController* Show(UserHeroPtr hero);

    void OnEvolveBtnClick() { grow("HeroUpgradeLayer", 0); }
    void OnSKillUpgradeBtnClick() { grow("HeroUpgradeLayer", 1); }
    void OnSwallowBtnClick();
    void OnRetireBtnClick();
    void onCoinTipsButtonClick() { ItemTipsPopupController::Show(ItemTipsPopupController::itemTipsType::Coin); }

    Ref<GrowthTile> skillUpgradeButton, evolveButton, swallowButton, retireButton;
    Ref<Label> preservedLabel;
    FIELDS(HeroOptionPopupController, HeroDetailPopupController, skillUpgradeButton, evolveButton, swallowButton,
           retireButton, preservedLabel)
    OPERATIONS(HeroOptionPopupController, HeroDetailPopupController, OnEvolveBtnClick, OnSKillUpgradeBtnClick,
               OnSwallowBtnClick, OnRetireBtnClick, onCoinTipsButtonClick)

protected:
    void refresh() override;
    void closeComplete() override;

private:
    void grow(std::string screen, int tabIdx);
    void showGrowth();
    void showRetirement(bool inUse);
    Routine retire();

    std::function<void()> _afterwards;
};
