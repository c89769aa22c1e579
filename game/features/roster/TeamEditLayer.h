#pragma once
#include "engine/ui/Toggle.h"
#include "game/heroes/UI_TeamEditNode.h"
#include "game/hub/LobbyScreen.h"

// The player's five teams. What he changes is kept when he leaves.
class TeamEditLayer : public LobbyScreen {
public:
    struct TeamEditLayerInfo : LayerInfo {};
    void init(const LayerInfo& info) override;
    Routine leaving(bool& stays) override;
    void onBackBtnClick(); // back to the mission that waits for the team, else home
    void onBackKey() override { onBackBtnClick(); }
    void OnMultipleSelectorClicked();

    std::vector<Ref<Toggle>> tabs;
    std::vector<Ref<Label>> tabLabels;
    Ref<UI_TeamEditNode> teamEditNode;
    FIELDS(TeamEditLayer, LobbyScreen, tabs, tabLabels, teamEditNode)
    OPERATIONS(TeamEditLayer, LobbyScreen, onBackBtnClick, OnMultipleSelectorClicked)

protected:
    void onStart() override;
    virtual void refresh();

private:
    UserHeroTeamPtr team() const; // the shown one; null if there is none
    Routine change(UserHeroTeam::JobRoll jobRoll);
    Routine changeAll();

    int _tabIdx = 0;
};
