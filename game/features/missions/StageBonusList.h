#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "game/rewards/UI_MissionBonusNode.h"
#include "game/ui/widgets/UIBetterGrid.h"

// A stage's goals, each gift with its button: first those that wait, then the others, at last what has been claimed
class StageBonusList : public Component {
public:
    bool show(int map_id); // false without any
    void onClaimAllReward();

    Ref<ScrollView> bonusScrollView;
    Ref<UIBetterGrid> bonusGrid;
    Ref<Button> claimAllButton;
    FIELDS(StageBonusList, NoFields, bonusScrollView, bonusGrid, claimAllButton)
    OPERATIONS(StageBonusList, NoOperations, onClaimAllReward)

private:
    std::vector<UI_MissionBonusNode*> claimable() const;
    Routine claim(std::vector<UI_MissionBonusNode*> rows);
};
