#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/roster/TeamEditLayer.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/ui/widgets/Pager.h"

// Behind the home's team button: the teams as pages to turn, and beside them the heroes, their sale and the hero book
class HeroEditLayer : public LobbyScreen {
public:
    struct HeroEditLayerInfo : LayerInfo {
        int tabIdx = 0;
        FIELDS(HeroEditLayerInfo, NoFields, tabIdx)
    };
    void init(const LayerInfo& info) override;
    Returning<bool> leaving() override { return saveTeams(); }
    void OnMultipleSelectorClicked() { start(changeTeam(pager->page())); }
    void onHeroSellLockClick();
    void onAddClick(); // buys places

    std::vector<Ref<Toggle>> hubTabs; // teams, heroes, selling, book
    Ref<Object> teamPage, warehousePage, heroSellController, heroSellLock;
    Ref<Pager> pager;
    Ref<HeroTableViewController> wareHouseController, heroDictionaryController;
    Ref<Label> teamLabel, heroAmountLabel;
    FIELDS(HeroEditLayer, LobbyScreen, hubTabs, teamPage, warehousePage, heroSellController, heroSellLock, pager,
           wareHouseController, heroDictionaryController, teamLabel, heroAmountLabel)
    OPERATIONS(HeroEditLayer, LobbyScreen, OnMultipleSelectorClicked, onHeroSellLockClick, onAddClick)

protected:
    void onStart() override;

private:
    void createTeams();
    void showTab(std::size_t tab);
    void refresh();
    Routine saveFirst(); // before another tab is used
};
