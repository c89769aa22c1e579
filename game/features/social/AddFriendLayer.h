#pragma once
#include "game/hub/LobbyScreen.h"
#include "game/model/UserFriend.h"

// The offer to make friends as a screen of its own, from which the way always leads to the lobby
class AddFriendLayer : public LobbyScreen {
public:
    struct AddFriendLayerInfo : LayerInfo {
        std::shared_ptr<const UserFriend> userFriend;
        FIELDS(AddFriendLayerInfo, NoFields, userFriend)
    };
    void init(const LayerInfo& info) override { _helper = valuesOf<AddFriendLayerInfo>(info).userFriend; }
    void OnShowDone() override;

private:
    Routine offer();
    std::shared_ptr<const UserFriend> _helper;
};
