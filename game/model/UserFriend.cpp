/*
 * Builds another player's record from a reply and gives him a leader hero, either from the reply
 * or made for display.
 */
#include "game/model/UserFriend.h"

#include "game/model/Entries.h"

UserFriend::UserFriend(const Dict& source) {
    // The status must be read before the leader, because the hero takes a copy of it.
    readEntries(source, "account_id", accountId, "last_active_ts", lastActiveTs, "name", userName, "level", userLevel,
                "friend_status", friendStatus);
    if (auto* leader = source.if_contains("leader"); leader && leader->is_object())
        userHero = std::make_shared<const UserHero>(leader->get_object(), friendStatus);
}

void UserFriend::setFriendDummyHero(int heroId, int level) {
    // Leaves whatever hero is already set.
    if (heroId == -1) return;
    auto hero = UserHero::CreateDummyHero(heroId, level, 0);
    hero->isFriendUserHero = true;
    hero->friendStatus = friendStatus;
    userHero = std::move(hero);
}
