#pragma once
#include "engine/ui/Button.h"
#include "game/battle/view/display/UI_BossInfoNode.h"
#include "game/features/missions/StageEntrance.h"
#include "game/heroes/UI_TeamDialogNode.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/UserFriend.h"
#include "game/ui/widgets/Pager.h"

// The last look before a mission: the player turns to the team that goes, and sets out. The helpers lead here:
//
//     hub.push("MissionDetailLayer", {{"map_id", 12}, {"missionThemeType", "Normal"}, {"userFriend",
//     toValue(helper)}});
class MissionDetailLayer : public LobbyScreen {
public:
    struct MissionDetailLayerInfo : LayerInfo {
        int map_id = 0;
        MissionThemeType missionThemeType = MissionThemeType::Normal;
        int world_boss_id = 0;                        // 0 for none
        std::shared_ptr<const UserFriend> userFriend; // who lends his hero; null for nobody
        FIELDS(MissionDetailLayerInfo, NoFields, map_id, missionThemeType, world_boss_id, userFriend)
    };
    void init(const LayerInfo& info) override;
    void onConfirmBtnClick();
    void onInfoBtnClick(); // what the stage may bring, and who waits there

    Ref<Label> missionNameLabel, challengeValueLabel, explorationValueLabel, requirementValueLabel;
    Ref<Sprite> requirementSprite;
    Ref<Pager> pager; // his teams
    Ref<Button> confirmBtn_allowContinue, confirmBtn_notAllowContinue;
    Ref<Panel> titleAndDetailContainer, confirmBtnContainer;
    Ref<UI_BossInfoNode> bossInfo;
    Ref<Object> cost, infoBtn, missionInfoDialog, displayRewardContainer, displayBossContainer;
    Ref<Widget> infoBack;
    Ref<UIBetterGrid> bossGrid, rewardGrid;
    FIELDS(MissionDetailLayer, LobbyScreen, bossInfo, cost, titleAndDetailContainer, confirmBtnContainer, pager,
           infoBtn, missionInfoDialog, displayRewardContainer, displayBossContainer, infoBack, bossGrid, rewardGrid,
           missionNameLabel, challengeValueLabel, explorationValueLabel, requirementValueLabel, requirementSprite,
           confirmBtn_allowContinue, confirmBtn_notAllowContinue)
    OPERATIONS(MissionDetailLayer, LobbyScreen, onConfirmBtnClick, onInfoBtnClick)

protected:
    void onStart() override;
    Routine showing() override;

private:
    void showStage();
    void showTeams();

    MissionDetailLayerInfo _wanted;
    MapDataPtr _map;
    RoutineHandle _settingOut;
};
