#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/hub/LobbyScreen.h"

// The joy after the fight: stars, what was won, and where to go next. It takes the finished mission out of the info
// cache, where the battle has left it.
class MissionCompleteLayerV2 : public LobbyScreen {
public:
    struct MissionCompleteLayerV2Info : LayerInfo {};
    void init(const LayerInfo& info) override;

    void onLayerButtonClick();
    void onLobbyButtonClick();
    void onAgainButtonClick();
    void onNextButtonClick();
    void onRankingBtnClick();

    Ref<Label> missionNameLabel, totalDamageValueLabel, diceClearValueLabel, timeUsedLabel, markValueLabel,
        coinValueLabel, expValueLabel;
    Ref<Object> BtnContainer, itemRewardPart, markTitleContainer;
    Ref<Button> lobbyButton, againButton, nextButton, rankingButton;
    std::vector<Ref<Sprite>> achievementStarTemplate;
    FIELDS(MissionCompleteLayerV2, LobbyScreen, missionNameLabel, totalDamageValueLabel, diceClearValueLabel,
           timeUsedLabel, markValueLabel, coinValueLabel, expValueLabel, BtnContainer, itemRewardPart,
           markTitleContainer, lobbyButton, againButton, nextButton, rankingButton, achievementStarTemplate)
    OPERATIONS(MissionCompleteLayerV2, LobbyScreen, onLayerButtonClick, onLobbyButtonClick, onAgainButtonClick,
               onNextButtonClick, onRankingBtnClick)

private:
    void showFacts();
    bool won() const { return _end.layerBtnChosen == LoseAdviceChoice::None; }

    EndGameTempData _end;
    MapDataPtr _next;
};
