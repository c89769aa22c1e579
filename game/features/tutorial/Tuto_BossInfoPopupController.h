#pragma once
#include "game/battle/data/Map.h"
#include "game/battle/view/display/UI_BossInfoNode.h"
#include "game/ui/PopupBaseControllerV2.h"
#include "game/ui/widgets/UIBetterGrid.h"

// What a mission is about, right before its boss comes. `map` is the running mission's, and set before it is shown.
class Tuto_BossInfoPopupController : public PopupBaseControllerV2 {
public:
    std::shared_ptr<const Map> map;

    Ref<Label> missionLabel, exploreLabel, challengeValueLabel;
    Ref<UI_BossInfoNode> bossInfoNode;
    Ref<UIBetterGrid> rewardGrid;
    FIELDS(Tuto_BossInfoPopupController, PopupBaseControllerV2, missionLabel, exploreLabel, challengeValueLabel,
           bossInfoNode, rewardGrid)

protected:
    void showPopUp() override;
};
