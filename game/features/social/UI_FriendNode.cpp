/*
 * Fills the card of a possible helper from his UserFriend and keeps that record for userFriend().
 * The lent hero may be null, so the values drawn from it have fallbacks: an empty level, 0 for
 * health and attack, 0% for the critical chance.
 */
#include "game/features/social/UI_FriendNode.h"

#include "engine/text/TextStore.h"
#include "game/core/Texts.h"

#include <fmt/format.h>

COMPONENT(UI_FriendNode)

void UI_FriendNode::show(std::shared_ptr<const UserFriend> player) {
    _userFriend = std::move(player);
    auto& lent = _userFriend->userHero;
    showDetail(object(), lent);
    userNameLabel->setText(_userFriend->userName);
    userLvLabel->setText(levelText(_userFriend->userLevel));
    hero->show(lent, !lent ? "" : lent->reachedMaxLevel() ? localised("[[common_lv_max]]") : levelText(lent->level));
    // The format rounds to whole numbers: 1234.6 is shown as 1235.
    hpLabel->setText(fmt::format("{:.0f}", lent ? lent->realHp() : 0));
    atkLabel->setText(fmt::format("{:.0f}", lent ? lent->realAtk() : 0));
    criChanceLabel->setText(lent ? lent->CriticalChancePercentage() : "0%");
    bool isFriend = _userFriend->friendStatus == FriendStatus::Friend;
    friendLabel->setText(localised(isFriend ? "[[common_friend2]]" : "[[common_default_user_name]]"));
    friendLabel->setColour(isFriend ? Colour{0, 168 / 255.f, 237 / 255.f} : Colour{237 / 255.f, 115 / 255.f, 0});
}
