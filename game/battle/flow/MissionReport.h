#pragma once
#include "game/battle/data/InGameData.h"

// What the server is told when a mission is over.
struct MissionReport {
    int userGameId = 0, mapId = 0;
    std::int64_t madeAt = 0; // the server takes the same report again for a repeat
    std::vector<int> exploratedDistrictIdList, chestOpenedList;
    std::optional<Reward> gainedReward;
    int totalTurnPlayed = 0;
    bool win = false, usedAutoMode = false;
    GamePlayStatistics statistics;
    int world_boss_id = -1, team_id = -1, friendAccountId = -1, friendHeroId = -1, friendHeroLevel = -1;

    static MissionReport won(const InGameData& inGameData);
    static MissionReport lost(const InGameData& inGameData); // or given up
};

// The enemies of the current battle that have fallen. One that was revived counts once, a boss only when it stays down.
void countKills(const InGameData& inGameData, GamePlayStatistics& statistics);
