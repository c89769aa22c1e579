#pragma once
#include "game/features/roster/TeamEditLayer.h"
#include "game/heroes/HeroTableViewController.h"

// Teams, heroes and the hero book side by side, behind the home's team button
class HeroEditLayer : public TeamEditLayer {
public:
    struct HeroEditLayerInfo : LayerInfo {
        int tabIdx = 0;
        FIELDS(HeroEditLayerInfo, NoFields, tabIdx)
    };
    void init(const LayerInfo& info) override;
    void onAddClick();

    std::vector<Ref<Toggle>> hubTabs; // teams, heroes, book
    Ref<HeroTableViewController> wareHouseController, heroDictionaryController;
    Ref<Label> heroAmountLabel;
    FIELDS(HeroEditLayer, TeamEditLayer, hubTabs, wareHouseController, heroDictionaryController, heroAmountLabel)
    OPERATIONS(HeroEditLayer, TeamEditLayer, onAddClick)

private:
    void refresh() override;
    Routine saveTeams(); // before another tab is used
};
