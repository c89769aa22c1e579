#pragma once
#include "game/model/HeroRecipes.h"
#include "game/model/UserHeroTeam.h"
#include "game/net/Request.h"

#include <map>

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

// The combo is 10 for ten at once, or 0. The items that it costs leave the player's things with the reply. The result
// are the heroes that came.
Request<std::vector<UserHeroPtr>> ActionHeroSummon(int heroSummonId, int combo, bool isFree, bool isFreeTicket,
                                                   std::map<int, int> items = {});

// --- Growing. Who is sold, fed or merged and what it costs leave the player's things with the reply.

// Coins into experience: so many units, on top of the level that the server has confirmed. The result are the heroes
// as they are now.
Request<std::vector<UserHeroPtr>> ActionHeroUpgrade(int userHeroId, int multiple, int currentLevel, int currentExp);
Request<void> ActionHeroSell(std::vector<int> userHeroIdList);
Request<int> ActionHeroEvolution(int userHeroId, const HeroEvolveData& path); // the evolved one's id, or -1
Request<void> ActionHeroSwallow(int userHeroId, std::vector<int> swallowIds, std::map<int, int> items);
struct SkillStep { // of an active skill to its next level
    int itemId = 0, books = 0, coin = 0, countdown = 0;
};
Request<void> ActionActiveSkillUpgrade(int userHeroId, const SkillStep& step);
struct HeroMerged {
    int userHeroId = -1;      // of the new hero; -1 if the reply doesn't tell
    std::vector<int> heroIds; // what he was made of
};
Request<HeroMerged> ActionHeroMerge(int heroMergeId, std::vector<int> userHeroIdList);
