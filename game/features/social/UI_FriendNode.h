#pragma once
#include "game/features/social/LentHero.h"
#include "game/model/UserFriend.h"

// A helper to choose: how strong his hero is, and whether he is a friend
class UI_FriendNode : public Component {
public:
    void show(std::shared_ptr<const UserFriend> player);
    const std::shared_ptr<const UserFriend>& userFriend() const { return _userFriend; }

    Ref<LentHero> hero;
    Ref<Object> body;
    Ref<Label> userNameLabel, userLvLabel, friendLabel, hpLabel, atkLabel, criChanceLabel;
    FIELDS(UI_FriendNode, NoFields, hero, body, userNameLabel, userLvLabel, friendLabel, hpLabel, atkLabel,
           criChanceLabel)

private:
    std::shared_ptr<const UserFriend> _userFriend;
};
