/*
 * Builds teams from the server's data and ties their places to the records of owned heroes. A team
 * holds the records themselves, so after a change of the heroes updateTeamMember has to look them
 * up again by id. The id lists serve to tell which heroes are in use.
 */
#include "game/model/UserHeroTeam.h"

#include "engine/base/Log.h"
#include "game/core/InfoController.h"
#include "game/model/Entries.h"

#include <algorithm>

UserHeroTeam::UserHeroTeam(const Dict& source, const UserHeroList& heroes) {
    readEntries(source, "user_hero_team_id", team_id);
    constexpr std::pair<std::string_view, JobRoll> places[] = {{"leader", JobRoll::Leader},
                                                               {"member_1", JobRoll::Member_1},
                                                               {"member_2", JobRoll::Member_2},
                                                               {"member_3", JobRoll::Member_3},
                                                               {"friend", JobRoll::Friend}};
    for (auto& [key, roll] : places) {
        int userHeroId = 0;
        readOptional(source, key, userHeroId);
        // An id of 0, or no entry at all, means an empty place. An id that isn't in the list is
        // logged and leaves its place empty as well.
        if (userHeroId == 0) continue;
        if (auto hero = heroes.find(userHeroId))
            teamHeroDict.emplace(roll, std::move(hero));
        else
            logWarning("team {} names the hero {}, whom the player doesn't own", team_id, userHeroId);
    }
}

UserHeroTeamList UserHeroTeam::list() {
    auto teams = InfoController::GetInstance().getInstanceInfo<UserHeroTeamList>();
    return teams ? *teams : UserHeroTeamList();
}

void UserHeroTeam::updateTeamMember(const UserHeroList& heroes) {
    // The map is built anew from the own places only, which is what drops the friend. A member
    // whose id is no longer found simply isn't carried over, and the others keep their places.
    std::map<JobRoll, UserHeroPtr> members;
    for (auto roll : ownRolls)
        if (auto member = teamHeroDict.find(roll); member != teamHeroDict.end())
            if (auto hero = heroes.find(member->second->userHeroId)) members.emplace(roll, std::move(hero));
    teamHeroDict = std::move(members);
}

std::vector<int> UserHeroTeam::GetUserHeroIdsFromTeam() {
    std::vector<int> ids;
    // A hero may serve in several teams but is listed once, where he first appears: teams of 1, 2
    // and 2, 3 give 1, 2, 3.
    for (auto& team : list())
        for (int id : GetUserHeroIdsFromTeam(*team))
            if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    return ids;
}

std::vector<int> UserHeroTeam::GetUserHeroIdsFromTeam(const UserHeroTeam& team) {
    std::vector<int> ids;
    // Going by ownRolls puts the leader first and leaves out a friend.
    for (auto roll : ownRolls)
        if (auto member = team.teamHeroDict.find(roll); member != team.teamHeroDict.end())
            ids.push_back(member->second->userHeroId);
    return ids;
}
