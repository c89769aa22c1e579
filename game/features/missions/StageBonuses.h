#pragma once
#include "game/model/MissionAchievement.h"
#include "game/rewards/Claim.h"

#include <memory>

using MissionAchievementPtr = std::shared_ptr<const MissionAchievement>;
using MissionAchievementList = std::vector<MissionAchievementPtr>; // in the info cache: the goals of all stages

Request<MissionAchievementList> ActionGetAchievementList();

// They are asked for once, and claimed through here, which marks them in the info cache.
namespace StageBonuses {
bool known();
Routine learn(); // from the server, unless they are known
void store(MissionAchievementList all);
void forget(); // the next screen that needs them asks again
MissionAchievementList of(int map_id);
std::vector<int> claimable(const MissionAchievementList& bonuses);
Request<Claim> claim(std::vector<int> ids);
} // namespace StageBonuses
