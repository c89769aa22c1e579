#pragma once
#include "game/model/UserFriend.h"
#include "game/ui/Layer.h"

// The offer to make friends as a screen of its own, from which the way always leads to the lobby. The hub doesn't know
// it: it stands only behind a mission.
class AddFriendLayer : public Layer {
public:
    struct AddFriendLayerInfo : LayerInfo {
        std::shared_ptr<const UserFriend> userFriend;
    };
    void init(const LayerInfo& info) override { _helper = valuesOf<AddFriendLayerInfo>(info).userFriend; }
    void Show() override;
    void OnShowDone() override;
    void back() override {}

private:
    Routine offer();
    std::shared_ptr<const UserFriend> _helper;
};
