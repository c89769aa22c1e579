#pragma once
#include "engine/ui/Button.h"
#include "game/features/roster/HeroInventoryLayer.h"

// Selling in the house of heroes: the list stays, and taps tick those who shall go.
class HeroSellControllerV2_2 : public Component, public HeroListMode {
public:
    void useHeroes(HeroTableViewController& heroes, std::function<void()> finished) override;
    void onSellConfirm();
    void onSellCancel();

    Ref<Label> priceValueLabel, selectedValueLabel, cancelBtnLabel;
    Ref<Button> okButton;
    FIELDS(HeroSellControllerV2_2, NoFields, priceValueLabel, selectedValueLabel, cancelBtnLabel, okButton)
    OPERATIONS(HeroSellControllerV2_2, NoOperations, onSellConfirm, onSellCancel)

private:
    void OnHeroSelected(const UserHeroPtr& hero);
    void UpdateSelection(); // whoever was locked, put into a team, sold or filtered out isn't ticked any longer
    void findHeroesInUse();
    bool maySell(const UserHero& hero) const;
    Routine sell();

    Ref<HeroTableViewController> _heroes;
    std::function<void()> _finished;
    std::vector<int> _selected; // in the order in which they were ticked
    std::set<int> _heroesInUse;
    int _price = 0;
};
