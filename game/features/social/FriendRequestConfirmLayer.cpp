/*
 * Fills a screen about one player and turns its two buttons into a request. The invited flag picks
 * the captions as well as the requests: accept or reject for someone who has asked, otherwise
 * invite or simply go back. Both buttons send through answer, which lets one request run at a
 * time.
 */
#include "game/features/social/FriendRequestConfirmLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/InfoController.h"
#include "game/core/Texts.h"
#include "game/features/social/FriendRequests.h"
#include "game/net/ServerConnection.h"

COMPONENT(FriendRequestConfirmLayer)
COMPONENT(InviteSingleFriendLayer)
LOBBY_SCREEN(FriendRequestConfirmLayer, {.background = BGTag::StageMap})
LOBBY_SCREEN(InviteSingleFriendLayer, {.background = BGTag::StageMap})

void FriendRequestConfirmLayer::init(const LayerInfo& info) {
    _asked = valuesOf<FriendRequestConfirmLayerInfo>(info);
    // Values without a player get an empty one, because the lines below and both buttons read it
    // unchecked.
    if (!_asked.userFriend) _asked.userFriend = std::make_shared<const UserFriend>();
    friendListNode->show(_asked.userFriend);
    descriptionLabel->setText(filled(localised("[[common_add_friend]]"), {_asked.userFriend->userName}));
    okBtnLabel->setText(localised(_asked.invited ? "[[common_accept]]" : "[[common_confirm]]"));
    cancelBtnLabel->setText(localised(_asked.invited ? "[[common_deny]]" : "[[common_cancel_button]]"));
    currentFriendValueLabel->setText(Friends::countOfPlaces(" / "));
}

void FriendRequestConfirmLayer::onConfirmBtnClick() {
    int id = _asked.userFriend->accountId;
    answer(_asked.invited ? ActionAcceptInvite(id) : ActionInviteFriend(id));
}

void FriendRequestConfirmLayer::onCancelBtnClick() {
    if (_asked.invited)
        answer(ActionRejectInvite(_asked.userFriend->accountId));
    else
        back();
}

void FriendRequestConfirmLayer::answer(Request<void> request) {
    // Ignores presses while the layer isn't at rest or an answer is on its way, so a double tap
    // sends one request.
    if (getLayerState() == LayerState::STATIC && !_answering.running())
        _answering = start(closeAfter(std::move(request)));
}

Routine FriendRequestConfirmLayer::closeAfter(Request<void> request) {
    // If the server refuses, the screen stays open and the buttons work again.
    if (co_await ServerConnection::GetInstance().ask(std::move(request))) back();
}

void InviteSingleFriendLayer::init(const LayerInfo& info) {
    // Must come first: it fills friendListNode, which is read next, and sets the two texts that
    // are replaced here.
    FriendRequestConfirmLayer::init(info);
    descriptionLabel->setText(
        filled(localised("[[common_confirm_add_friend]]"), {friendListNode->userFriend()->userName}));
    currentFriendValueLabel->setText(Friends::countOfPlaces("/"));
}
