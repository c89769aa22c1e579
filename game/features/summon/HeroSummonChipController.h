#pragma once
#include "game/features/summon/UI_SummonPromotionNode.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/rewards/ChipSummon.h"
#include "game/rewards/SummonPrice.h"

// A page for the summon screen that turns chips into heroes: whom the player has chips of, one of them from close by,
// and the button that calls him.
class HeroSummonChipController : public Component {
public:
    // What the list is sorted by. Heroes that a mode can't tell apart stay in the order of the offers.
    static HeroOrder::Keys keys(const HeroData& hero, int chips, SortMode sortMode);

    Ref<HeroTableViewController> tableViewController;
    Ref<UI_SummonPromotionNode> preview;
    Ref<UI_SummonButton> summonButton;
    Ref<Label> coinLabel;
    Ref<Object> chipsPartContainer, emptyChipsPartContainer;
    FIELDS(HeroSummonChipController, NoFields, tableViewController, preview, summonButton, coinLabel,
           chipsPartContainer, emptyChipsPartContainer)
    OPERATIONS(HeroSummonChipController, NoOperations, OnHeroChipSummon)
    void OnHeroChipSummon() {
        if (!world().runsRoutine("chips")) world().start(summon(), "chips");
    }

protected:
    void onCreated() override;
    void onEnabled() override { setupUI(); }

private:
    void setupUI(); // as the bag is now
    void select(const UserHeroPtr& hero);
    void showCoins();
    Routine summon();
    const ChipOffer& offerOf(const UserHero& hero) const { return _offers.at(hero.userHeroId); }
    int chipsFor(const UserHero& hero) const;

    std::map<int, ChipOffer> _offers; // by their numbers, which their heroes in the list have too
    std::map<int, int> _owned;        // things, by their numbers
    int _selected = 0;
};
