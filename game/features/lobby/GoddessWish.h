#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

// The goddess on the home: what she wishes for, and a gift while she has one for the player
class GoddessWish : public Component {
public:
    void onGoddessClick();

    Ref<Object> goddessDialogContainer, goddessRewardContainer;
    Ref<Sprite> goddessRewardSprtie;
    Ref<Label> goddessDialogLabel, goddessGoLabel;
    FIELDS(GoddessWish, NoFields, goddessDialogContainer, goddessRewardContainer, goddessRewardSprtie,
           goddessDialogLabel, goddessGoLabel)
    OPERATIONS(GoddessWish, NoOperations, onGoddessClick)

protected:
    void onCreated() override;
    void onEnabled() override { start(blinkReward()); }

private:
    void show();
    Routine blinkReward();
};
