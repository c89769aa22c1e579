/*
 * Fills one row of a player list and turns a tap on the row or on either of its buttons into the
 * one signal pressed. onCreated wires the taps once; show can then be called again for another
 * player, since it sets each label and the visibility of both buttons anew.
 */
#include "game/features/social/UI_FriendListNode.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/Texts.h"

#include <fmt/format.h>

COMPONENT(UI_FriendListNode)

void UI_FriendListNode::onCreated() {
    for (auto* button : {object().component<Button>(), confirmBtn.get(), leaveBtn.get()})
        button->clicks.add(this, [this] { pressed(); });
}

void UI_FriendListNode::show(std::shared_ptr<const UserFriend> player, Action action, std::string_view caption) {
    _friend = std::move(player);
    userNameLabel->setText(fmt::format("{}({})", _friend->userName, _friend->accountId));
    userLvLabel->setText(levelText(_friend->userLevel));
    // A player may have no hero; the level text is then empty.
    hero->show(_friend->userHero, _friend->userHero ? levelText(_friend->userHero->level) : "");
    showDetail(object(), _friend->userHero);
    infoLabel->setText("");
    lastLoginLabel->setText(
        DateTimeHelper::getLastActiveString(DateTimeHelper::getCurrentTimeStamp() - _friend->lastActiveTs));
    bool alone = action == Action::None; // then its end is the row's
    lastLoginLabel->setAlignment(alone ? Alignment::Right : Alignment::Left);
    // Only the width changes with the action; the height is kept.
    lastLoginLabel->setSize({alone ? 740 : 500, lastLoginLabel->size().y});
    confirmBtn->object().setActive(action == Action::Do);
    leaveBtn->object().setActive(action == Action::Leave);
    for (auto& label : {buttonLabel, leaveLabel}) label->setText(localised(caption));
}
