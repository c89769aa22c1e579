#pragma once
#include "game/model/UserFriend.h"
#include "game/net/Request.h"

// Players whom the server offers, for a stage or for their friendship
struct PlayersWanted {
    int game_id = 0;             // the stage that helpers are wanted for
    bool randomUser = false;     // strangers too
    bool leader = true;          // with the heroes that they lend
    bool starExtracting = false; // who may be invited to a star
    bool game = false;           // helpers, though no stage is named
    int status = -1;             // only players of this FriendStatus; -1: of any
};
Request<UserFriendList> ActionFriendList(const PlayersWanted& wanted);

Request<std::shared_ptr<const UserFriend>> ActionSearchFriendByAid(const std::string& accountId); // null: nobody

// These change the cached friends with their reply. The last two run in the background: the player who is left has gone
// from the cached friends before.
Request<void> ActionInviteFriend(int accountId);
Request<void> ActionAcceptInvite(int accountId);
Request<void> ActionRejectInvite(int accountId);
Request<void> ActionDeleteFriend(int accountId);
Request<void> ActionCancelInviteFriend(int accountId);

// The cached friends, with those who have asked or were asked
namespace Friends {
std::shared_ptr<const UserFriendList> all(); // never null
void replace(const Value& list);             // with those of a reply
int count();                                 // true friends only
std::string countOfPlaces(std::string_view between = " / ");
FriendStatus statusOf(int accountId);
void setStatus(int accountId, FriendStatus status); // NotFriend forgets him
} // namespace Friends
