#include "game/features/social/AddFriendPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/Texts.h"
#include "game/features/social/FriendRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PopupZManager.h"

#include <fmt/format.h>

COMPONENT(AddFriendPopupController)

Routine offerFriendship(std::shared_ptr<const UserFriend> helper, bool& goOn) {
    auto tutorial = InfoController::GetInstance().getInstanceInfo<Tuto_Data>();
    if (!helper || helper->friendStatus != FriendStatus::NotFriend ||
        Friends::statusOf(helper->accountId) != FriendStatus::NotFriend || !tutorial ||
        !tutorial->IsFinishedTutor(Tuto_Step::Finished_FIRST_DRAW))
        co_return;
    auto* popup = PopupZManager::Create<AddFriendPopupController>("AddFriendPopup");
    if (!popup) co_return;
    popup->popupName = PopupName::POPUP_ADD_FRIEND;
    popup->setPlayer(helper);
    goOn = co_await PopupZManager::ShowOnce(*popup) != PopupButton::BACK;
}

void AddFriendPopupController::setPlayer(std::shared_ptr<const UserFriend> player) {
    descriptionLabel->setText(filled(localised("[[common_add_friend]]"), {player->userName}));
    friendListNode->show(std::move(player));
    showCount();
}

void AddFriendPopupController::showCount() {
    currentFriendValueLabel->setText(fmt::format("{} / {}", Friends::count(), User::current()->friend_limit));
}

void AddFriendPopupController::onConfirmBtnClick() {
    if (popStatus() == PopupState::NORMAL && !_inviting.running()) _inviting = start(invite());
}

Routine AddFriendPopupController::invite() {
    if (Friends::count() >= User::current()->friend_limit) {
        co_await GeneralPopupController::Tell("[[popup_reach_fd_limit]]");
        co_return;
    }
    int id = friendListNode->userFriend()->accountId;
    if (co_await ServerConnection::GetInstance().ask(ActionInviteFriend(id))) press(PopupButton::RIGHT);
}
