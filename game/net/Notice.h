#pragma once
#include "engine/data/Records.h"

// What waits for the player, for the red dots. The server adds it to its replies, and the latest one counts.
struct Notice {
    int messageAvailable = 0; // mail
    int achieveAvailable = 0, dailyMissionAvailable = 0, weeklyMissionAvailable = 0, newbieMissionAvailable = 0;
    int starInvitationCount = 0, FriendRequestAvailable = 0;
    int CurrentGoddessMissionId = 0, goddessMissionAvailable = 0; // the mission that runs; a reward for one
    FIELDS(Notice, NoFields, messageAvailable, achieveAvailable, dailyMissionAvailable, weeklyMissionAvailable,
           newbieMissionAvailable, starInvitationCount, FriendRequestAvailable, CurrentGoddessMissionId,
           goddessMissionAvailable)

    Notice() = default;
    explicit Notice(const Dict& source); // what is missing or malformed counts as 0
};
