#include "game/features/social/UI_FriendListNode.h"

#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"

#include <fmt/format.h>

COMPONENT(UI_FriendListNode)

void UI_FriendListNode::show(std::shared_ptr<const UserFriend> player, Action action, std::string_view caption) {
    _friend = std::move(player);
    userNameLabel->setText(fmt::format("{}({})", _friend->userName, _friend->accountId));
    userLvLabel->setText(fmt::format("Lv{}", _friend->userLevel));
    hero->show(_friend->userHero, _friend->userHero ? fmt::format("Lv{}", _friend->userHero->level) : "");
    infoLabel->setText("");
    auto away = DateTimeHelper::getCurrentTimeStamp() - _friend->lastActiveTs;
    lastLoginLabel->setText(DateTimeHelper::getLastActiveString(away));
    lastLoginLabel->setAlignment(action == Action::None ? Alignment::Right : Alignment::Left);
    buttonLabel->setText(localised(caption));
    confirmBtn->object().setActive(action != Action::None);
    if (action != Action::Leave) return;
    auto* plate = confirmBtn->object().component<Sprite>();
    plate->setSprite("tag");
    plate->setColour(*Colour::fromText("#ffd8c9"));
    buttonLabel->setColour(*Colour::fromText("#c93a35"));
}
