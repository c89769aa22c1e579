/*
 * Lists the friends who can still be invited to the running extraction and invites them singly or
 * all together. Two records work side by side: _asked marks rows as invited while the popup is
 * open, and a stored list, tied to the extraction's id, keeps those friends out of the list next
 * time. Since the stored list is written only from the server's answer, a friend whose invitation
 * failed is offered again at the next opening.
 */
#include "game/features/constellation/ExtractInvitationPopupController.h"

#include "engine/text/TextStore.h"
#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/constellation/Extraction.h"
#include "game/features/social/FriendRequests.h"
#include "game/features/social/RowEntrance.h"
#include "game/model/Entries.h"
#include "game/net/ServerConnection.h"
#include "game/ui/PopupZManager.h"

#include <boost/json/serialize.hpp>

COMPONENT(ExtractInvitationPopupController)

namespace {
constexpr std::string_view tag = "User_Friend_Extract_Invited_IDs";

// Whom the server has asked to come to this star
std::vector<int> invitedTo(int extraction) {
    Dict stored = parseJsonObject(UserDefaultZManager::GetInstance().Load<std::string>(tag, FileType::UserDefault));
    int id = 0;
    readOptional(stored, "user_star_extract_id", id);
    // The list counts only for the extraction it was stored with: ids stored for 41 are ignored
    // for 42.
    return id == extraction ? convertedList<int>(listAt(stored, "list")) : std::vector<int>();
}

// Adds to the stored ids without doubling them: 3 and 8 with 8 and 9 become 3, 8, 9. For a new
// extraction it starts from an empty list, and saving overwrites the old one.
void remember(int extraction, const std::vector<int>& ids) {
    auto all = invitedTo(extraction);
    for (int id : ids)
        if (std::ranges::count(all, id) == 0) all.push_back(id);
    Dict stored{{"user_star_extract_id", extraction}, {"list", List(all.begin(), all.end())}};
    UserDefaultZManager::GetInstance().Save(boost::json::serialize(stored), tag, FileType::UserDefault);
}
} // namespace

void ExtractInvitationPopupController::open() {
    auto& popup = PopupZManager::Create<ExtractInvitationPopupController>("ExtractInvitationPopup");
    popup.popupName = PopupName::POPUP_EXTRACT_INVITATION;
    PopupZManager::ShowOnce(popup);
}

void ExtractInvitationPopupController::showPopUp() {
    // Kept until the next opening, so load() and invite() stay with this star even if the cached
    // extraction is replaced meanwhile.
    _extraction = Extraction::running();
    _friendList.clear();
    _asked.clear();
    show();
    list->emptyLabel->object().setActive(false); // nobody knows yet
    if (_extraction) start(load());
}

Routine ExtractInvitationPopupController::load() {
    auto friends = co_await ServerConnection::GetInstance().ask(
        ActionFriendList({.starExtracting = true, .status = static_cast<int>(FriendStatus::Friend)}));
    if (!friends) co_return;
    auto invited = invitedTo(_extraction->user_star_extract_id);
    // Those who already take part are left out as well.
    for (auto& user : _extraction->user_list) invited.push_back(user.accountId);
    _friendList = *friends;
    std::erase_if(_friendList, [&](auto& player) { return std::ranges::count(invited, player->accountId) > 0; });
    show();
    slideRowsIn<UI_FriendListNode>(*list, 0.2f, 0.1f);
}

bool ExtractInvitationPopupController::isInvited(int accountId) const {
    return std::ranges::count(_asked, accountId) > 0;
}

void ExtractInvitationPopupController::show() {
    list->show<UI_FriendListNode>(_friendList, [this](auto& row, auto& player) {
        bool invited = isInvited(player->accountId);
        row.show(player, UI_FriendListNode::Action::Do, invited ? "[[common_invited]]" : "[[common_friends_invite]]");
        row.confirmBtn->setTouchable(!invited);
        // Asks isInvited() again at the press, because _asked may have grown since the row was
        // drawn.
        row.pressed.add([this, id = player->accountId] {
            if (!isInvited(id)) start(invite({id}));
        });
    });
    inviteBtn->setTouchable(std::ranges::any_of(_friendList, [this](auto& one) { return !isInvited(one->accountId); }));
}

void ExtractInvitationPopupController::OnInviteAllFriends() {
    std::vector<int> ids;
    for (auto& player : _friendList)
        if (!isInvited(player->accountId)) ids.push_back(player->accountId);
    if (!ids.empty()) start(invite(std::move(ids)));
}

// They count as invited at once, but are remembered only when the server has asked them.
Routine ExtractInvitationPopupController::invite(std::vector<int> ids) {
    // Marked before the request goes out, so a second press meanwhile finds nobody left to ask.
    _asked.insert(_asked.end(), ids.begin(), ids.end());
    show();
    int extraction = _extraction->user_star_extract_id;
    auto request = ActionStarInviteExtract(extraction, ids);
    // Captures plain values only, so storing the ids needs nothing of the popup when the answer
    // comes.
    request.parse = [extraction, ids](const Dict&) { remember(extraction, ids); };
    co_await ServerConnection::GetInstance().ask(std::move(request));
}
