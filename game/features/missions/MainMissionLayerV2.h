#pragma once
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/features/missions/UI_ThemeNodeV2.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/WorldBoss.h"
#include "game/ui/widgets/UIBetterGrid.h"

// All lands, by what they are. Each shelf is a question to the list of themes.
class MainMissionLayerV2 : public LobbyScreen {
public:
    struct MainMissionLayerV2Info : LayerInfo {
        MissionThemeType missionThemeType = MissionThemeType::Normal;
        int themeId = -1;     // opens by itself
        int mapID = -1;       // the stage that was played last
        bool gameEnd = false; // a mission is just over
        FIELDS(MainMissionLayerV2Info, NoFields, missionThemeType, themeId, mapID, gameEnd)
    };
    void init(const LayerInfo& info) override;
    void Show() override;
    void OnShowDone() override;

    void onTabClick(int tab);
    void onSubTabClick(int subTab);
    void showInfoPopup(); // what the giant is
    UI_ThemeNodeV2* cardOf(int theme_id) const;

    std::vector<Ref<Toggle>> tabs, subTabs;
    Ref<Object> eventLockSprite, subTabContainer, towerLockSprite, keyContainer, emptyLabel, infoContainer, feedBtn;
    Ref<Label> goldKeyValueLabel, silverKeyValueLabel;
    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    FIELDS(MainMissionLayerV2, LobbyScreen, tabs, subTabs, eventLockSprite, subTabContainer, towerLockSprite,
           keyContainer, emptyLabel, infoContainer, feedBtn, goldKeyValueLabel, silverKeyValueLabel, scrollView, bGrid)
    OPERATIONS(MainMissionLayerV2, LobbyScreen, onTabClick, onSubTabClick, showInfoPopup)

protected:
    Routine showing() override;
    Routine hiding() override { return std::exchange(_passing, false) ? Routine() : LobbyScreen::hiding(); }

private:
    int wantedTheme() const;
    void choose(int shelf);
    bool isClosed(std::string_view feature);
    Routine fill();
    Routine goOn();
    Routine askForRoom();
    void show(const std::vector<ThemePtr>& themes);
    void enter(UI_ThemeNodeV2& card);
    Routine unlock(ThemePtr theme);
    void showKeys();

    MainMissionLayerV2Info _wanted;
    int _shelf = 0;
    bool _passing = false; // straight on to a land: nobody has seen the list
    std::vector<WorldBoss> _bosses;
    RoutineHandle _filling, _asking;
};
