#pragma once
#include "game/model/UserHeroList.h"

#include <array>
#include <map>
#include <span>

class UserHeroTeam;
using UserHeroTeamPtr = std::shared_ptr<const UserHeroTeam>;
using UserHeroTeamList = std::vector<UserHeroTeamPtr>;

// A team of owned heroes. Its friend's place is filled only for a mission.
class UserHeroTeam : public DataModelBase {
public:
    enum class JobRoll { Leader = 1, Member_1, Member_2, Member_3, Friend };
    static constexpr std::array ownRolls{JobRoll::Leader, JobRoll::Member_1, JobRoll::Member_2, JobRoll::Member_3};

    int team_id = 0;                             // 0 for a team that the server doesn't know yet
    std::map<JobRoll, UserHeroPtr> teamHeroDict; // no entry for an empty place
    FIELDS(UserHeroTeam, DataModelBase, team_id, teamHeroDict)

    UserHeroTeam() = default;
    UserHeroTeam(const Dict& source, const UserHeroList& heroes);

    // Takes the members' newest records; those who are gone leave the team, and so does the friend.
    void updateTeamMember(const UserHeroList& heroes);

    static UserHeroTeamList list();                   // the player's teams
    static std::vector<int> GetUserHeroIdsFromTeam(); // of all the player's teams
    static std::vector<int> GetUserHeroIdsFromTeam(const UserHeroTeam& team);
};
ENUMERATORS(UserHeroTeam::JobRoll, Leader, Member_1, Member_2, Member_3, Friend)
