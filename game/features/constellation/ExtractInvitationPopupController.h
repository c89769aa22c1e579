#pragma once
#include "game/features/social/UI_FriendListNode.h"
#include "game/model/StarData.h"
#include "game/ui/PopupBaseControllerV2.h"
#include "game/ui/widgets/RecordList.h"

// Friends who may come and help with the player's star. Whoever was asked isn't listed again until another star.
class ExtractInvitationPopupController : public PopupBaseControllerV2 {
public:
    static void open();
    void OnInviteAllFriends();

    Ref<RecordList> list;
    Ref<Button> inviteBtn;
    FIELDS(ExtractInvitationPopupController, PopupBaseControllerV2, list, inviteBtn)
    OPERATIONS(ExtractInvitationPopupController, PopupBaseControllerV2, OnInviteAllFriends)

protected:
    void showPopUp() override;

private:
    Routine load();
    void show();
    Routine invite(std::vector<int> ids);
    bool isInvited(int accountId) const;

    std::shared_ptr<const UserStarExtract> _extraction;
    UserFriendList _friendList; // who weren't asked before
    std::vector<int> _asked;    // since the popup opened; the server may still refuse
};
