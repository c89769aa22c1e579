#pragma once
#include "engine/ui/Button.h"
#include "game/heroes/HeroPickers.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/ui/PopupBaseControllerV2.h"

// The popup behind all pickers. One pick closes it; several are confirmed.
class HeroSelectorPopupController : public PopupBaseControllerV2 {
public:
    void fill(HeroChoice choice);
    std::vector<UserHeroPtr> picked() const; // in the order in which they were picked; null for nobody

    Ref<HeroTableViewController> heroes;
    Ref<Label> titleLabel, selectedValueLabel;
    Ref<Object> severalPanel;
    FIELDS(HeroSelectorPopupController, PopupBaseControllerV2, heroes, titleLabel, selectedValueLabel, severalPanel)

private:
    void OnHeroSelected(const UserHeroPtr& hero);
    void updateSelection(); // whoever is filtered out or locked meanwhile is no longer picked
    bool mayPick(const UserHero& hero) const;

    HeroChoice _choice;
    std::vector<int> _picked; // userHeroIds; 0 for nobody
};
