#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/features/constellation/UI_StarChip.h"
#include "game/model/StarData.h"

// A friend's star in a list: what it holds, who is at it, how long it takes, and how long with the player
class UI_FriendExtractRequestNode : public Component {
public:
    void show(std::shared_ptr<const UserFriendExtractData> data);
    void setInvited(bool invited); // the friend has asked for help
    const std::shared_ptr<const UserFriendExtractData>& friendExtractData() const { return _data; }

    Ref<UI_StarChip> chip;
    Ref<Label> nameLabel, newTimeLabel, enLabel, waitingTimeLabel, userCountLabel;
    Ref<Button> requestButton;
    FIELDS(UI_FriendExtractRequestNode, NoFields, chip, nameLabel, newTimeLabel, enLabel, waitingTimeLabel,
           userCountLabel, requestButton)

protected:
    void onEnabled() override;

private:
    Routine count();
    std::shared_ptr<const UserFriendExtractData> _data;
};
