#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/roster/HeroOptionPopupController.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/hub/LobbyScreen.h"

// Another use of the list of heroes, such as selling: a component on the node heroSellController, which is switched on
// with its tab.
class HeroListMode {
public:
    virtual void useHeroes(HeroTableViewController& heroes, std::function<void()> finished) = 0;

protected:
    ~HeroListMode() = default;
};

// The house of heroes: all that the player has
class HeroInventoryLayer : public LobbyScreen {
public:
    struct HeroInventoryLayerInfo : LayerInfo {
        int userHeroId = 0;     // whose popup opens by itself
        bool leadsBack = false; // to the screen that needs a free place
        FIELDS(HeroInventoryLayerInfo, NoFields, userHeroId, leadsBack)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    void OnShowDone() override;
    void onBackKey() override;
    void onAddClick(); // buys places
    void onHeroSellClick();
    void showHeroOptions(const UserHeroPtr& hero);

    Ref<HeroTableViewController> tableViewController;
    Ref<Label> amountValueLabel;
    Ref<Toggle> heroSellTabCollider;
    Ref<Object> heroSellController;
    FIELDS(HeroInventoryLayer, LobbyScreen, tableViewController, amountValueLabel, heroSellTabCollider,
           heroSellController)
    OPERATIONS(HeroInventoryLayer, LobbyScreen, onAddClick, onHeroSellClick)

protected:
    void onStart() override;
    Routine showing() override;

private:
    void useHeroes();
    void endSelling();
    void refresh();
    void alternateInfo();
    Routine untilClosed(int userHeroId);
    Routine sayGoodbye(int userHeroId);

    std::set<int> _heroesInUse;
    int _wanted = 0;
    bool _leadsBack = false;
    bool _learning = false; // the tutorial's level-up isn't done
    bool _farewell = false; // somebody's picture still fades in the list
    Ref<HeroOptionPopupController> _options;
};
