/*
 * Declares a lobby screen that confirms one action about one player, and a variant that differs in
 * its texts alone. The values passed to init are kept, and the button handlers act on them later,
 * so init has to run before any press.
 */
#pragma once
#include "game/features/social/UI_FriendListNode.h"
#include "game/hub/LobbyScreen.h"
#include "game/net/Request.h"

// One player, to be invited or, if he has asked, to be answered
class FriendRequestConfirmLayer : public LobbyScreen {
public:
    struct FriendRequestConfirmLayerInfo : LayerInfo {
        std::shared_ptr<const UserFriend> userFriend;
        bool invited = false; // he has asked
        FIELDS(FriendRequestConfirmLayerInfo, NoFields, userFriend, invited)
    };
    void init(const LayerInfo& info) override;
    void onConfirmBtnClick();
    void onCancelBtnClick();

    Ref<UI_FriendListNode> friendListNode;
    Ref<Label> descriptionLabel, currentFriendValueLabel, okBtnLabel, cancelBtnLabel;
    FIELDS(FriendRequestConfirmLayer, LobbyScreen, friendListNode, descriptionLabel, currentFriendValueLabel,
           okBtnLabel, cancelBtnLabel)
    OPERATIONS(FriendRequestConfirmLayer, LobbyScreen, onConfirmBtnClick, onCancelBtnClick)

private:
    // Drops the request if another is still running.
    void answer(Request<void> request);
    Routine closeAfter(Request<void> request);

    // After init userFriend is never null, though it may be an empty player.
    FriendRequestConfirmLayerInfo _asked;
    // Belongs to the request in progress and blocks further answers until it ends.
    RoutineHandle _answering;
};

// The same for an invitation alone
class InviteSingleFriendLayer : public FriendRequestConfirmLayer {
public:
    using InviteSingleFriendLayerInfo = FriendRequestConfirmLayerInfo;
    void init(const LayerInfo& info) override;
};
