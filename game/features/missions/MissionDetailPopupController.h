#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "game/features/missions/StageEntrance.h"
#include "game/features/missions/StageFinds.h"
#include "game/rewards/UI_MissionBonusNode.h"
#include "game/ui/PopupBaseControllerV2.h"

// All about a stage before it starts: who waits there, what it may bring, its goals and their gifts
class MissionDetailPopupController : public PopupBaseControllerV2 {
public:
    static MissionDetailPopupController* open(const MapData& map);

    void onChallengeBtnClick();
    void onTeamBtnClick();
    void onClaimAllReward();

    Ref<Label> missionNameLabel, challengeValueLabel, requirementValueLabel;
    Ref<Object> challengePartContainer, missionInfoDialog, displayBossContainer, displayRewardContainer,
        missionBonusContainer;
    Ref<UIBetterGrid> bossGrid, rewardGrid, bonusGrid;
    Ref<ScrollView> bonusScrollView;
    Ref<Button> confirmBtn_allowContinue, confirmBtn_notAllowContinue, claimAllButton;
    Ref<Object> requirement;
    FIELDS(MissionDetailPopupController, PopupBaseControllerV2, missionNameLabel, challengeValueLabel,
           requirementValueLabel, challengePartContainer, missionInfoDialog, displayBossContainer,
           displayRewardContainer, missionBonusContainer, bossGrid, rewardGrid, bonusGrid, bonusScrollView,
           confirmBtn_allowContinue, confirmBtn_notAllowContinue, claimAllButton, requirement)
    OPERATIONS(MissionDetailPopupController, PopupBaseControllerV2, onChallengeBtnClick, onTeamBtnClick,
               onClaimAllReward)

private:
    void show(const MapData& map);
    bool showBonuses();
    std::vector<UI_MissionBonusNode*> claimable() const;
    Routine claim(std::vector<UI_MissionBonusNode*> rows);
    MapDataPtr _map;
};
