#pragma once
#include "engine/ui/Toggle.h"
#include "game/heroes/UI_TeamEditNode.h"
#include "game/hub/LobbyScreen.h"

// Ask the player for another hero, or for all of a team, and keep his choice. Teams are named by their places in the
// list.
Routine changeTeamMember(int teamNum, UserHeroTeam::JobRoll jobRoll);
Routine changeTeam(int teamNum);
// Before he goes elsewhere. True if he stays, since the server refuses them for the first time.
Returning<bool> saveTeams();

// The player's five teams. What he changes is kept when he leaves.
class TeamEditLayer : public LobbyScreen {
public:
    void init(const LayerInfo& info) override;
    Returning<bool> leaving() override { return saveTeams(); }
    void onBackBtnClick(); // back to the mission that waits for the team, else home
    void onBackKey() override { onBackBtnClick(); }
    void OnMultipleSelectorClicked() { start(changeTeam(_tabIdx)); }

    std::vector<Ref<Toggle>> tabs;
    std::vector<Ref<Label>> tabLabels;
    Ref<UI_TeamEditNode> teamEditNode;
    FIELDS(TeamEditLayer, LobbyScreen, tabs, tabLabels, teamEditNode)
    OPERATIONS(TeamEditLayer, LobbyScreen, onBackBtnClick, OnMultipleSelectorClicked)

protected:
    void onStart() override;

private:
    void refresh();
    int _tabIdx = 0;
};
