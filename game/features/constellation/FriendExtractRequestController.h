#pragma once
#include "game/features/constellation/ConstellationRequests.h"
#include "game/features/constellation/UI_FriendExtractRequestNode.h"
#include "game/ui/widgets/RecordList.h"

// Stars of friends that the player may help with, page by page: those he was invited to, or all that are public. It
// begins anew each time its tab opens.
class FriendExtractRequestController : public Component {
public:
    Ref<RecordList> list;
    Ref<Label> requestCountlabel;
    bool bShowInvitation = false;
    FIELDS(FriendExtractRequestController, NoFields, list, requestCountlabel, bShowInvitation)

protected:
    void onCreated() override;
    void onEnabled() override;

private:
    void showLesson();
    void GetExtractRequest();
    Routine load();
    void show();
    void OnChangeAfterScroll();
    void OnSendHelpRequest(const UserFriendExtractData& data);
    Routine join(int accountId, int extraction);

    std::vector<std::shared_ptr<const UserFriendExtractData>> _rows;
    int next_offset = 0, totalCount = 0;
    bool bNoMoreRequests = false;
};
