#pragma once
#include "engine/ui/Button.h"
#include "game/features/social/MessageData.h"
#include "game/rewards/UI_MessageIconNode.h"

// A letter in the mailbox: what lies in it, how old it is, whether it was read and taken
class UI_MessageNode : public Component {
public:
    void show(const MessageData& letter);
    const MessageData& message() const { return _message; }
    void setBusy(bool busy); // its gift is on the way
    Signal<UI_MessageNode&> OnReadMessage, OnReceiveItem;

    Ref<Object> body, readIcon, receivedStamp, hrLine;
    Ref<UI_MessageIconNode> iconNode;
    Ref<Label> titleLabel, msgLabel, timeLabel;
    Ref<Button> receiveButton;
    FIELDS(UI_MessageNode, NoFields, body, readIcon, receivedStamp, hrLine, iconNode, titleLabel, msgLabel, timeLabel,
           receiveButton)

protected:
    void onCreated() override;

private:
    void open(Signal<UI_MessageNode&>& why);
    MessageData _message;
};
