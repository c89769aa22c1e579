/*
 * Shows one letter of the mailbox and reports taps on it. show keeps a copy of the letter and sets
 * icon, texts and gift state; a tap on the row raises OnReadMessage and one on the button
 * OnReceiveItem, both by way of open.
 */
#include "game/features/social/UI_MessageNode.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/rewards/UI_ClaimNode.h"

COMPONENT(UI_MessageNode)

void UI_MessageNode::onCreated() {
    object().component<Button>()->clicks.add(this, [this] { // not by a second tap on "Take", which is off by then
        if (receiveButton->touchable()) open(OnReadMessage);
    });
    receiveButton->clicks.add(this, [this] { open(OnReceiveItem); });
}

void UI_MessageNode::open(Signal<UI_MessageNode&>& why) {
    // Only this node's copy is marked, and before the signal, so a listener that asks message()
    // already finds it read.
    _message.read = true;
    readIcon->setActive(false);
    why(*this);
}

void UI_MessageNode::show(const MessageData& letter) {
    _message = letter;
    if (letter.type == MessageData::MessageType::Gift && letter.reward)
        iconNode->init(*letter.reward);
    else
        iconNode->showSign(letter.type == MessageData::MessageType::Constellation ? "nav_sky" : "nav_mail");
    titleLabel->setText(localised(letter.title));
    msgLabel->setText(fittedInTwoLines(*msgLabel, localised(letter.content)));
    timeLabel->setText(MessageData::getMailTimeString(DateTimeHelper::getCurrentTimeStamp() - letter.message_ts));
    readIcon->setActive(!letter.read);
    // A gift is either waiting, with the button, or taken, with the stamp and a dimmed icon.
    bool taken = letter.wasTaken(), gift = taken || letter.canBeTaken();
    receiveButton->object().setActive(letter.canBeTaken());
    receivedStamp->setActive(taken);
    taken ? iconNode->dim() : iconNode->undim();
    timeLabel->object().setPosition({timeLabel->object().position().x, gift ? -60 : 10, 0});
}

void UI_MessageNode::setBusy(bool busy) {
    // This also silences the row, whose tap asks whether the button is touchable.
    receiveButton->setTouchable(!busy);
}
