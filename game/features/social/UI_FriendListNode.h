#pragma once
#include "engine/ui/Button.h"
#include "game/features/social/LentHero.h"
#include "game/model/UserFriend.h"

// Another player in a list, with one thing to do
class UI_FriendListNode : public Component {
public:
    enum class Action { None, Do, Leave }; // Leave is a quiet button
    void show(std::shared_ptr<const UserFriend> player, Action action = Action::None, std::string_view caption = {});
    const std::shared_ptr<const UserFriend>& userFriend() const { return _friend; }

    Ref<LentHero> hero;
    Ref<Object> body;
    Ref<Label> userNameLabel, userLvLabel, infoLabel, lastLoginLabel, buttonLabel;
    Ref<Button> confirmBtn;
    FIELDS(UI_FriendListNode, NoFields, hero, body, userNameLabel, userLvLabel, infoLabel, lastLoginLabel, buttonLabel,
           confirmBtn)

private:
    std::shared_ptr<const UserFriend> _friend;
};
