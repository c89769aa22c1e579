#pragma once
#include "game/model/UserHero.h"

// Another player, with the leader hero that may be borrowed
struct UserFriend : DataModelBase {
    using FriendStatus = ::FriendStatus;

    int accountId = 0;
    std::int64_t lastActiveTs = 0;
    std::string userName;
    int userLevel = 0;
    UserHeroPtr userHero; // null if he has none
    FriendStatus friendStatus{};
    FIELDS(UserFriend, DataModelBase, accountId, lastActiveTs, userName, userLevel, userHero, friendStatus)

    UserFriend() = default;
    explicit UserFriend(const Dict& source);
    void setFriendDummyHero(int heroId, int level); // when only that is known of his hero; -1 for none
};

using UserFriendList = std::vector<std::shared_ptr<const UserFriend>>;
