#pragma once
#include "game/model/UserHeroTeam.h"
#include "game/net/Request.h"

// Stores edited teams, by their number on the screen. One of them may become the account's default (-1: none). The
// result are the ids of the teams that the server took.
Request<std::vector<int>> ActionManageTeam(const std::map<int, UserHeroTeam>& heroTeams, int lastUpdatedTeamId);

// Who is in both lists ends unlocked.
Request<void> ActionHeroLock(std::vector<int> lockUserHeroIdList, std::vector<int> unlockUserHeroIdList);

// They leave for good; what they give is added to the player's things.
Request<void> ActionHeroRetire(std::vector<int> userHeroIdList);

// The sections "uh" and "ut" as they came; nothing else is changed.
struct HeroInfoReply {
    List userHeroList, userHeroTeamList;
};
Request<HeroInfoReply> ActionGetHeroInfo(const Dict& sections);

// The combo is 10 for ten at once, or 0. The result are the heroes that came.
Request<std::vector<UserHeroPtr>> ActionHeroSummon(int heroSummonId, int combo, bool isFree, bool isFreeTicket);
