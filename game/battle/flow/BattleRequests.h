#pragma once
#include "game/battle/flow/MissionReport.h"
#include "game/model/UserFriend.h"
#include "game/model/UserHeroTeam.h"
#include "game/model/WorldBoss.h"
#include "game/net/Request.h"

// Opens a mission on a stage.
struct GameStartReply {
    int userGameId = 0;
    std::shared_ptr<Map> map; // with the districts of this run
    std::shared_ptr<const UserHeroTeam> team;
    int friendAccountId = 0;
    int continueReuireCredits = -1; // the price of a continue; -1: there is none

    // The state in which the mission begins
    std::shared_ptr<InGameData> createRun(MissionThemeType missionThemeType, int energy,
                                          std::vector<MissionAchievement> missionBonusList, int world_boss_id) const;
};
Request<GameStartReply> ActionGameStart(int userHeroTeamId, int friendAccountId, const MapData& map,
                                        std::int64_t askedAt = 0);

// Reports its end.
struct GameEndReply {
    std::optional<Reward> gainedReward;
    std::shared_ptr<const UserHeroTeam> lastGameTeam;
    std::shared_ptr<const UserFriend> lastGameFriend;
    bool challengeSuccess = false;
    int completedAchievementCount = 0;
    int world_boss_progress = -1;
    std::shared_ptr<const WorldBossInfo> worldBossInfo;
};
Request<GameEndReply> ActionGameEnd(const MissionReport& report);
Request<void> giveUpMission(int userGameId, int mapId); // one that can't be played

// Revives the team after a defeat. Gives the price of the next continue, -1 for none.
Request<int> ActionGameContinue(int userGameId, int mapId, const std::string& adTransactionId = {},
                                std::int64_t askedAt = 0);

// Draws one of the stage's rewards for having kept its turn limit.
struct TurnLimitReward {
    int drawnRewardIdx = 0; // among the stage's
    std::optional<Reward> rewardClaimed;
};
Request<TurnLimitReward> ActionClaimTurnLimitReward(int userGameId, int mapId);
