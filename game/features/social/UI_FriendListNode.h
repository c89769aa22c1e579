#pragma once
#include "engine/ui/Button.h"
#include "game/features/social/LentHero.h"
#include "game/model/UserFriend.h"

// Another player in a list, with one thing to do
class UI_FriendListNode : public Component {
public:
    enum class Action { None, Do, Leave }; // parting is a quiet button
    void show(std::shared_ptr<const UserFriend> player, Action action = Action::None, std::string_view caption = {});
    const std::shared_ptr<const UserFriend>& userFriend() const { return _friend; }
    Signal<> pressed; // on the button or anywhere on the row

    Ref<LentHero> hero;
    Ref<Object> body;
    Ref<Label> userNameLabel, userLvLabel, infoLabel, lastLoginLabel, buttonLabel, leaveLabel;
    Ref<Button> confirmBtn, leaveBtn;
    FIELDS(UI_FriendListNode, NoFields, hero, body, userNameLabel, userLvLabel, infoLabel, lastLoginLabel, buttonLabel,
           leaveLabel, confirmBtn, leaveBtn)

protected:
    void onCreated() override;

private:
    std::shared_ptr<const UserFriend> _friend;
};
