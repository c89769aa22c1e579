/*
 * Looks up a player by account id and opens the confirmation screen for him, unless he is a friend
 * or invited already. _searching lets one search run at a time.
 */
#include "game/features/social/SearchFriendLayer.h"

#include "game/features/social/FriendRequests.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/GeneralPopupController.h"

COMPONENT(SearchFriendLayer)
LOBBY_SCREEN(SearchFriendLayer, {.backKey = BackKey::Home, .background = BGTag::StageMap, .backButton = false})

void SearchFriendLayer::Show() {
    searchAccountId->setText("");
    LobbyScreen::Show();
}

void SearchFriendLayer::OnSearchClick() {
    auto& id = searchAccountId->text();
    if (_searching.running()) return;
    // The player's own id is treated like an empty field: a hint, and no request.
    if (id.empty() || id == std::to_string(User::current()->account_id))
        GeneralPopupController::Tell("[[popup_fill_in_friend_id]]");
    else
        _searching = start(search(id));
}

// The id comes by value, because the search outlives the click and the field is emptied on the
// way.
Routine SearchFriendLayer::search(std::string accountId) {
    auto found = co_await ServerConnection::GetInstance().ask(ActionSearchFriendByAid(accountId));
    // A failed request keeps the typed id in the field. An answer without a player is a different
    // case: it clears the field and is reported below.
    if (!found) co_return; // he may try again
    searchAccountId->setText("");
    auto& player = *found;
    if (!player)
        GeneralPopupController::Tell("[[popup_id_not_found]]");
    else if (player->friendStatus == FriendStatus::Friend)
        GeneralPopupController::Tell("[[message_already_friends]]");
    else if (player->friendStatus == FriendStatus::Invited)
        GeneralPopupController::Tell("[[message_already_invited]]");
    else
        LobbySceneController::GetInstance().push("FriendRequestConfirmLayer", {{"userFriend", toValue(*player)}});
}
