#pragma once
#include "game/model/LocalSettingData.h"
#include "game/model/UserFriend.h"
#include "game/model/UserHeroList.h"

#include <optional>

// Turns the data sections of replies into records and puts them into the info cache, on the main thread. Each section
// has a short key, used in a reply's "i", and a long one, used elsewhere. What is malformed is logged and left out, and
// what was known before stays.
namespace ResponseParserHelper {
// All sections that a login brings. The settings were built before, on whichever thread. False if the account itself is
// missing: without it nobody is logged in.
bool handleLoginUserData(const Dict& requestInfo, std::shared_ptr<const LocalSettingData> settings);

// Whatever else than heroes a reply brings up to date
void update(const Dict& source);
// Hands back the heroes that came. With checkNewHero they are added to the collection too.
std::vector<UserHeroPtr> updateUserHeroes(const Dict& source, bool checkNewHero);
int updateUserHero(const Dict& source, bool checkNewHero); // a single one's user hero id, or -1

struct GivenReward {
    Reward reward;
    std::vector<UserHeroPtr> heroes; // those that it added or changed
};
std::optional<GivenReward> updateReward(const Dict& source); // none if the reply has no reward

// Friends that a reply only shows
UserFriendList parseFriends(const Value& list);
} // namespace ResponseParserHelper
