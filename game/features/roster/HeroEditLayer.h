#pragma once
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/features/roster/TeamEditLayer.h"
#include "game/heroes/HeroTableViewController.h"
#include "game/ui/widgets/UIBetterCenterOnChild.h"
#include "game/ui/widgets/UIBetterGrid.h"
#include "game/ui/widgets/UI_PageControl.h"

// Behind the home's team button: the teams as pages to turn, and beside them the heroes, their sale and the hero book
class HeroEditLayer : public LobbyScreen {
public:
    struct HeroEditLayerInfo : LayerInfo {
        int tabIdx = 0;
        FIELDS(HeroEditLayerInfo, NoFields, tabIdx)
    };
    void init(const LayerInfo& info) override;
    Routine leaving(bool& stays) override { return saveTeams(stays); }
    void onLeftArrowClick() { turnPage(-1); }
    void onRightArrowClick() { turnPage(1); }
    void OnMultipleSelectorClicked() { start(changeTeam(page())); }
    void onHeroSellLockClick();
    void onAddClick(); // buys places

    std::vector<Ref<Toggle>> hubTabs; // teams, heroes, selling, book
    Ref<Object> teamPage, warehousePage, heroSellController, heroSellLock;
    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> uiGrid;
    Ref<UIBetterCenterOnChild> centerOnChild;
    Ref<UI_PageControl> pageControl;
    Ref<Object> leftArrow, rightArrow;
    Ref<HeroTableViewController> wareHouseController, heroDictionaryController;
    Ref<Label> teamLabel, heroAmountLabel;
    FIELDS(HeroEditLayer, LobbyScreen, hubTabs, teamPage, warehousePage, heroSellController, heroSellLock, scrollView,
           uiGrid, centerOnChild, pageControl, leftArrow, rightArrow, wareHouseController, heroDictionaryController,
           teamLabel, heroAmountLabel)
    OPERATIONS(HeroEditLayer, LobbyScreen, onLeftArrowClick, onRightArrowClick, OnMultipleSelectorClicked,
               onHeroSellLockClick, onAddClick)

protected:
    void onStart() override;

private:
    void createTeams();
    void showTab(std::size_t tab);
    void showPage(); // which team stands in the middle
    void turnPage(int way);
    int page() const { return uiGrid->GetIndex(centerOnChild->centeredObject()); }
    void refresh();
    Routine saveFirst(); // before another tab is used
};
