/*
 * Declares a popup that is filled from a run before it is shown and that passes changed settings
 * on while it is open.
 */
#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Toggle.h"
#include "game/battle/data/InGameData.h"
#include "game/battle/flow/MissionControl.h"
#include "game/heroes/UI_TeamHeroNode.h"
#include "game/ui/PopupBaseControllerV2.h"
#include "game/ui/widgets/UIBetterGrid.h"

// The mission rests: what there is to win beside the victory, the team's two leaders, and the settings. LEFT gives the
// mission up.
class PausePopupController : public PopupBaseControllerV2 {
public:
    // The run is just read, but the mission is held by the speed handler and has to outlive it.
    void fill(const InGameData& run, MissionControl& mission);

    Ref<Label> missionLabel, battleValueLabel;
    Ref<UIBetterGrid> missionGrid;
    Ref<Grid> tabRow;
    // At least two: the first for the goals, the second chosen when there are none.
    std::vector<Ref<Toggle>> tabs;
    // Moved to the middle when no friend is there.
    Ref<Object> leaderPart;
    Ref<UI_TeamHeroNode> leaderGO, friendGO;
    Ref<Label> leaderSkillNameLabel, leaderSkillDescLabel, friendSkillNameLabel, friendSkillDescLabel;
    Ref<Slider> musicSlider, soundSlider;
    Ref<Toggle> speedCheckbox, elementCheckbox;
    FIELDS(PausePopupController, PopupBaseControllerV2, missionLabel, battleValueLabel, missionGrid, tabRow, tabs,
           leaderPart, leaderGO, friendGO, leaderSkillNameLabel, leaderSkillDescLabel, friendSkillNameLabel,
           friendSkillDescLabel, musicSlider, soundSlider, speedCheckbox, elementCheckbox)

protected:
    // Writes both volumes to the settings; until then they are merely heard.
    void closeComplete() override;

private:
    void showLeader(UI_TeamHeroNode& place, Label& name, Label& description, const InGame_Hero& hero,
                    std::string_view caption);
    void updateVolume();
};
