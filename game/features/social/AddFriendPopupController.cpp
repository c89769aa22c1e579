/*
 * Decides whether a helper may be offered as a friend, and runs the popup that does it. Confirming
 * starts one routine, which first sells places if the friend list is full, then sends the
 * invitation and closes the popup with RIGHT. The popup's result carries the outcome back to
 * offerFriendship, where BACK alone becomes false.
 */
#include "game/features/social/AddFriendPopupController.h"

#include "engine/device/Reporting.h"
#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/features/social/FriendRequests.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/CrystalPopup.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/PopupZManager.h"

#include <fmt/format.h>

COMPONENT(AddFriendPopupController)

Returning<bool> offerFriendship(std::shared_ptr<const UserFriend> helper) {
    // The helper's own status may be older than the cached friends, so both must say NotFriend.
    // Returning true here means that there is nothing to ask and the caller goes on.
    if (!helper || helper->friendStatus != FriendStatus::NotFriend ||
        Friends::statusOf(helper->accountId) != FriendStatus::NotFriend ||
        !Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_FIRST_DRAW))
        co_return true;
    auto& popup = PopupZManager::Create<AddFriendPopupController>("AddFriendPopup");
    popup.popupName = PopupName::POPUP_ADD_FRIEND;
    popup.setPlayer(helper);
    co_return co_await PopupZManager::ShowOnce(popup) != PopupButton::BACK;
}

void AddFriendPopupController::setPlayer(std::shared_ptr<const UserFriend> player) {
    descriptionLabel->setText(filled(localised("[[common_add_friend]]"), {player->userName}));
    friendListNode->show(std::move(player));
    showCount();
}

void AddFriendPopupController::showCount() {
    currentFriendValueLabel->setText(Friends::countOfPlaces());
}

void AddFriendPopupController::onConfirmBtnClick() {
    // A second press while the invitation or the purchase is still under way does nothing.
    if (popStatus() == PopupState::NORMAL && !_inviting.running()) _inviting = start(invite());
}

Routine AddFriendPopupController::invite() {
    // Only true friends count: at 30 of 30 a place has to be bought first, at 29 the invitation
    // goes out directly.
    if (Friends::count() >= User::current()->friend_limit && !co_await buyPlaces()) co_return;
    int id = friendListNode->userFriend()->accountId;
    // After a refusal by the server nothing is pressed, so the popup stays and the player can try
    // again.
    if (co_await ServerConnection::GetInstance().ask(ActionInviteFriend(id))) press(PopupButton::RIGHT);
}

// Who doesn't want them is back at the results.
Returning<bool> AddFriendPopupController::buyPlaces() {
    auto product = ShopManager::productOf(ShopUserItem::FriendLimit);
    if (!product) {
        co_await GeneralPopupController::Tell("[[popup_reach_fd_limit]]");
        co_return false;
    }
    int price = product->credit(), places = Reward(product->rewardDict).TryGetFriendLimit().value_or(0);
    auto question = filled(localised("[[popup_buy_exceed_fd_limit]]"), {grouped(price), fmt::to_string(places)});
    bool wants = co_await GeneralPopupController::Ask(question) == PopupButton::RIGHT;
    auto lacking = filled(localised("[[popup_buy_zephra]]"), {grouped(price)});
    // The credit is read anew in each round. With a price of 50 and a credit of 30 the player is
    // asked to buy crystals; if he then has 45 he is asked again, with 80 the loop ends. Declining
    // ends it too and leaves wants false.
    while (wants && User::current()->credit < price) {
        wants = co_await GeneralPopupController::Ask(lacking) == PopupButton::RIGHT;
        if (wants && co_await sellCrystals(price) == PopupButton::RIGHT)
            Reporting::GetInstance().event("", "IAP Success", "Add Friend Layer", 0);
    }
    // The question was already put above, hence ask = false. A failed purchase returns false but
    // leaves the popup open, unlike a no, which presses BACK.
    if (wants) co_return bool(co_await ShopManager::GetInstance().buy(product, {.ask = false}));
    press(PopupButton::BACK);
    co_return false;
}
