/*
 * Builds the requests about friends and keeps the cached friend list in step with their replies.
 * Each request carries its parameters and a function that reads the reply; for the changing ones
 * that function ends in Friends::setStatus or Friends::replace. Both store a new list in
 * InfoController instead of altering the old one, so holders of an earlier list keep what they
 * had. AnswerOrder, keyed by account, stands between single changes and whole lists.
 */
#include "game/features/social/FriendRequests.h"

#include "game/core/InfoController.h"
#include "game/model/Entries.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"
#include "game/net/ActionName.h"
#include "game/net/AnswerOrder.h"

#include <boost/json/serialize.hpp>
#include <fmt/format.h>

using boost::json::serialize;

Request<UserFriendList> ActionFriendList(const PlayersWanted& wanted) {
    // A stage sends its own number, so game_id 12 gives 12. Without one, game = true gives 1 and
    // false gives 0.
    Dict players{{"g", wanted.game_id ? wanted.game_id : static_cast<int>(wanted.game)},
                 {"r", wanted.randomUser},
                 {"l", wanted.leader},
                 {"e", wanted.starExtracting}};
    if (wanted.status >= 0) players["s"] = wanted.status;
    // The wishes travel as JSON text inside the field "i", not as a nested object.
    return {ActionName::ACTION_FRIENDLIST, {{"i", serialize(Dict{{"uf", players}})}}, [](const Dict& reply) {
                return ResponseParserHelper::parseFriends(listAt(objectAt(reply, "i"), "uf"));
            }};
}

Request<std::shared_ptr<const UserFriend>> ActionSearchFriendByAid(const std::string& accountId) {
    return {ActionName::ACTION_SEARCH_FRIEND_BY_AID,
            {{"c", "f"}, {"a", "s"}, {"u", accountId}},
            [](const Dict& reply) -> std::shared_ptr<const UserFriend> {
                auto& found = listAt(reply, "search_list");
                // Only the first player found counts; an empty list gives null.
                return found.empty() ? nullptr : std::make_shared<const UserFriend>(found[0].as_object());
            }};
}

namespace {
Request<void> change(ActionName name, const char* letter, int accountId, FriendStatus status, bool showLoading = true) {
    return {name,
            {{"c", "f"}, {"a", letter}, {"u", accountId}},
            [accountId, status](const Dict&) {
                // The status is written only if AnswerOrder accepts this reply for the account,
                // the same key that replace supersedes. A late reply is thus kept from undoing a
                // newer list.
                if (AnswerOrder::GetInstance().accept("friend", accountId)) Friends::setStatus(accountId, status);
            },
            showLoading};
}
} // namespace

// Unlike the others, this reply brings the whole friend list. The first of the two keys that is
// present is used; with neither, the cache stays as it was.
Request<void> ActionInviteFriend(int accountId) {
    return {ActionName::ACTION_INVITE_FRIEND,
            {{"c", "f"}, {"a", "v"}, {"u", accountId}, {"i", R"({"uf":[]})"}},
            [](const Dict& reply) {
                auto& info = objectAt(reply, "i");
                for (auto* key : {"uf", "user_friend_list"})
                    if (auto* friends = info.if_contains(key)) return Friends::replace(*friends);
            }};
}
Request<void> ActionAcceptInvite(int accountId) {
    return change(ActionName::ACTION_ACCEPT_INVITE, "y", accountId, FriendStatus::Friend);
}
Request<void> ActionRejectInvite(int accountId) {
    return change(ActionName::ACTION_REJECT_INVITE, "n", accountId, FriendStatus::NotFriend);
}
Request<void> ActionDeleteFriend(int accountId) {
    return change(ActionName::ACTION_DELETE_FRIEND, "r", accountId, FriendStatus::NotFriend, false);
}
Request<void> ActionCancelInviteFriend(int accountId) {
    return change(ActionName::ACTION_CANCEL_INVITE, "b", accountId, FriendStatus::NotFriend, false);
}

std::shared_ptr<const UserFriendList> Friends::all() {
    auto friends = InfoController::GetInstance().getInstanceInfo<UserFriendList>();
    return friends ? friends : std::make_shared<const UserFriendList>();
}

void Friends::replace(const Value& list) {
    // Anything but an array leaves the cache untouched.
    if (!list.is_array()) return;
    auto friends = ResponseParserHelper::parseFriends(list);
    for (auto& player : friends) AnswerOrder::GetInstance().supersede("friend", player->accountId);
    InfoController::GetInstance().setInstanceInfo(std::move(friends));
}

int Friends::count() {
    return static_cast<int>(
        std::ranges::count(*all(), FriendStatus::Friend, [](auto& player) { return player->friendStatus; }));
}

std::string Friends::countOfPlaces(std::string_view between) {
    // With two friends, one open invitation and a limit of 30, "/" gives "2/30".
    return fmt::format("{}{}{}", count(), between, User::current()->friend_limit);
}

FriendStatus Friends::statusOf(int accountId) {
    auto friends = all();
    auto known = std::ranges::find(*friends, accountId, [](auto& player) { return player->accountId; });
    // An account that isn't in the cache counts as NotFriend, the same as one that was removed.
    return known == friends->end() ? FriendStatus::NotFriend : (*known)->friendStatus;
}

void Friends::setStatus(int accountId, FriendStatus status) {
    // Works on a copy of the list, whose players are still shared with the old one. An unknown
    // account returns before anything is stored.
    UserFriendList friends = *all();
    auto known = std::ranges::find(friends, accountId, [](auto& player) { return player->accountId; });
    if (known == friends.end()) return;
    if (status == FriendStatus::NotFriend)
        friends.erase(known);
    else {
        // The player is shared and const, so he is copied before the change. His hero has a
        // friendStatus too, which must say the same, and is copied for the same reason.
        auto changed = std::make_shared<UserFriend>(**known);
        changed->friendStatus = status;
        if (changed->userHero) {
            auto hero = std::make_shared<UserHero>(*changed->userHero);
            hero->friendStatus = status;
            changed->userHero = std::move(hero);
        }
        *known = std::move(changed);
    }
    InfoController::GetInstance().setInstanceInfo(std::move(friends));
}
