#pragma once
#include "game/features/missions/StageBonusList.h"
#include "game/features/missions/StageEntrance.h"
#include "game/features/missions/StageFinds.h"
#include "game/ui/PopupBaseControllerV2.h"

// All about a stage before it starts: who waits there, what it may bring, its goals and their gifts
class MissionDetailPopupController : public PopupBaseControllerV2 {
public:
    static MissionDetailPopupController& open(const MapData& map,
                                              StageEntrance::Refill refill = StageEntrance::Refill::InShop);

    void onChallengeBtnClick();
    void onTeamBtnClick();
    Signal<> teamWanted; // the player edits his teams first, and comes back to the screen below

    Ref<Label> missionNameLabel, challengeValueLabel, requirementValueLabel;
    Ref<Object> challengePartContainer, displayBossContainer, displayRewardContainer, requirement, buttons, body;
    Ref<Widget> window;
    Ref<UIBetterGrid> bossGrid, rewardGrid;
    Ref<StageBonusList> missionBonusContainer;
    Ref<Button> confirmBtn_allowContinue, confirmBtn_notAllowContinue;
    FIELDS(MissionDetailPopupController, PopupBaseControllerV2, missionNameLabel, challengeValueLabel,
           requirementValueLabel, challengePartContainer, displayBossContainer, displayRewardContainer, requirement,
           buttons, body, window, bossGrid, rewardGrid, missionBonusContainer, confirmBtn_allowContinue,
           confirmBtn_notAllowContinue)
    OPERATIONS(MissionDetailPopupController, PopupBaseControllerV2, onChallengeBtnClick, onTeamBtnClick)

private:
    void show(const MapData& map);
    MapDataPtr _map;
    StageEntrance::Refill _refill = StageEntrance::Refill::InShop;
};

// The goals alone
class MissionBonusPopupController : public PopupBaseControllerV2 {
public:
    static MissionBonusPopupController& open(int map_id);
    Ref<StageBonusList> missionBonusContainer;
    FIELDS(MissionBonusPopupController, PopupBaseControllerV2, missionBonusContainer)
};
