#pragma once
#include "engine/ui/Button.h"
#include "game/heroes/HeroPickers.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/ui/PopupBaseControllerV2.h"

// The popup behind all pickers. One pick closes it; several are confirmed.
class HeroSelectorPopupController : public PopupBaseControllerV2 {
public:
    // The picked heroes stand there once the popup answers RIGHT, in their order; null for nobody.
    std::shared_ptr<const std::vector<UserHeroPtr>> fill(HeroChoice choice);

    Ref<HeroTableViewController> heroes;
    Ref<Label> titleLabel, selectedValueLabel, cancelBtnLabel;
    Ref<Object> severalPanel;
    Ref<Widget> window;
    Ref<Button> okButton, cancelButton;
    FIELDS(HeroSelectorPopupController, PopupBaseControllerV2, heroes, titleLabel, selectedValueLabel, cancelBtnLabel,
           severalPanel, window, okButton, cancelButton)

    void onLeftBtnClick() override;  // leaves, or clears the places
    void onRightBtnClick() override; // confirms

private:
    void fitWindow();
    void showAllPicked();
    void OnHeroSelected(const UserHeroPtr& hero);
    bool takeBack(int userHeroId);
    bool add(int userHeroId); // false if there is no place
    int count() const;
    void updateSelection(); // whoever is filtered out or locked meanwhile is no longer picked
    bool mayPick(const UserHero& hero) const;

    HeroChoice _choice;
    std::shared_ptr<std::vector<UserHeroPtr>> _result;
    std::vector<int> _picked; // userHeroIds
};
