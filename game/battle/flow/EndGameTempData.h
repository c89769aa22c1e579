#pragma once
#include "game/battle/data/InGameData.h"
#include "game/model/MissionThemeType.h"
#include "game/model/UserFriend.h"
#include "game/model/UserHeroTeam.h"
#include "game/model/WorldBoss.h"

// What the player picked after a defeat, for the lobby to open.
enum class LoseAdviceChoice { None, Upgrade, Team, Summon, Inventory };

// A finished mission, handed to the lobby through the info cache.
struct EndGameTempData {
    int completedGameId = 0;
    bool challengeSuccess = false;
    int completedAchievementCount = 0;
    std::shared_ptr<const Map> completedMap;
    int usedEnergy = 0;
    std::shared_ptr<const UserHeroTeam> usedTeam;
    std::optional<Reward> gainedReward;
    std::shared_ptr<const UserFriend> lastGameFriend; // who lent the helper hero
    ComboBlock::List bestComboBlockList;
    int best_oneElement_DiceCleared = 0, best_twoElement_DiceCleared = 0, best_threeElement_DiceCleared = 0;
    std::int64_t highest_totalDamageInOneTurn = 0;
    LoseAdviceChoice layerBtnChosen = LoseAdviceChoice::None; // None: the mission was won
    std::int64_t cumulative_Damage = 0;
    int total_DiceCleared = 0;
    double play_time = 0;                // seconds
    MissionThemeType missionThemeType{}; // only of a lost world-boss mission
    int world_boss_progress = 0;
    std::shared_ptr<const WorldBossInfo> worldBossInfo;

    // What the mission itself knows; the rest is in the server's reply to its end.
    static EndGameTempData of(const InGameData& inGameData);
};
