#pragma once
#include "engine/scene/Routine.h"
#include "game/features/social/UI_FriendListNode.h"
#include "game/ui/PopupBaseControllerV2.h"

// After a mission with a stranger's hero: "Make friends?" Whoever asks does so once, before he does what the player has
// pressed, and goes on unless the answer is false:
//
//     if (!std::exchange(_offered, true) && !co_await offerFriendship(helper)) co_return;
//     openNextStage();
//
// Nobody is asked without a helper, about friends and those already invited, or before the first summon.
Returning<bool> offerFriendship(std::shared_ptr<const UserFriend> helper);

class AddFriendPopupController : public PopupBaseControllerV2 {
public:
    void setPlayer(std::shared_ptr<const UserFriend> player);
    void onConfirmBtnClick(); // stays open until the player has been invited

    Ref<UI_FriendListNode> friendListNode;
    Ref<Label> descriptionLabel, currentFriendValueLabel;
    FIELDS(AddFriendPopupController, PopupBaseControllerV2, friendListNode, descriptionLabel, currentFriendValueLabel)
    OPERATIONS(AddFriendPopupController, PopupBaseControllerV2, onConfirmBtnClick)

private:
    Routine invite();
    Returning<bool> buyPlaces();
    void showCount();
    RoutineHandle _inviting;
};
