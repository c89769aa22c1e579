#pragma once
#include "engine/base/Random.h"
#include "game/battle/data/GamePlayStatistics.h"
#include "game/battle/data/InGameGlobalSkillEffectData.h"
#include "game/battle/data/InGame_Hero.h"
#include "game/battle/data/Map.h"
#include "game/battle/data/SavedBoard.h"
#include "game/model/MissionAchievement.h"
#include "game/model/MissionThemeType.h"

// The whole state of a mission, across its battles. It is saved as the mission's snapshot, from which an interrupted
// mission goes on: a tree in which everything is held once and referred to by id.
struct InGameData {
    enum class AfterDefeat { Nothing, Turn, RoundEnd, NextRound };

    int userGameId = 0; // the server's id of this mission
    MissionThemeType missionThemeType{};
    int team_id = 0, energy = 0;
    int friendAccountId = 0, friendHeroId = 0, friendHeroLevel = 0; // of the helper hero
    bool isInGameScene = false;
    int turnRewardCount = 0; // turns left for the turn challenge; goes on below 0
    int chipRewardCount = 0, stoneRewardCount = 0, heroRewardCount = 0;
    int coinsCount = 0;

    Random random; // what decides a battle draws from it, and nothing else does: same seed, same moves, same battle
    std::vector<std::shared_ptr<InGame_Hero>> inGameHeroList; // leader, members, friend
    InGame_EnemyList inGameEnemyList;                         // of the current battle
    int lastTimeCriticalHeroCount = 0;

    std::shared_ptr<Map> map;
    int currentDistrictId = 0;
    std::vector<int> exploratedDistrictIdList;
    IntVector2 keyCoor{-1, -1}; // the key cell of a chest battle, (-1, -1) for none
    bool isChestOpened = false;
    std::vector<int> chestOpenedList;
    ZoneTrapMap zoneTrapList;
    std::vector<TrapTriggeredEffect> trapTriggeredEffectList;
    int currentBossZoneIdx = -1; // in the map's list, -1 for none
    SavedBoard serializableGridInfoDict;
    InGameGlobalSkillEffectData globalSkillEffectData;
    InGameGlobalAuraEffectData globalAuraEffectData;

    int currentTurn = 0;       // of the battle, from 1
    int totalTurn = 0;         // of the battles before
    int begunTurn = 0;         // of all battles together: the latest whose start the skills have answered
    AfterDefeat afterDefeat{}; // what a continue leads to; skills have answered this defeat
    bool firstTimeInMapScene = true, firstTimeInGameScene = true;
    bool skipped_dialog = false;
    bool mapSceneCharacterFacingLeft = false;

    ComboBlock::List bestComboBlockList;
    int best_oneElement_DiceCleared = 0, best_twoElement_DiceCleared = 0, best_threeElement_DiceCleared = 0;
    std::int64_t totalDamageInOneTurn = 0, highest_totalDamageInOneTurn = 0, cumulativeDamage = 0;
    int totalDiceCleared = 0;
    int continueRequireCredits = 0;
    std::optional<Reward> allDistrictGainedReward, allChestGainedReward;
    CountMap<int> heroActiveSkillUsedCountDict; // by userHeroId
    bool autoMode = false, usedAutoMode = false, feverMode = false;
    float feverPoint = 0;
    GamePlayStatistics statistics;

    std::vector<int> battleRoute; // district ids
    int totalNormalBattles = 0, totalChestBattles = 0, totalBossBattles = 0;
    std::vector<MissionAchievement> missionBonusList;
    int world_boss_id = -1;
    bool reportPending = false; // the mission is won; it is reported until its results were shown
    // When a continue was asked for that isn't answered yet. Asked again with the same time, it is paid only once.
    std::int64_t continueAskedAt = 0;
    bool pauseDue = false; // asked for while the game plays by itself, until a turn can wait; it isn't saved
    FIELDS(InGameData, NoFields, userGameId, missionThemeType, team_id, energy, friendAccountId, friendHeroId,
           friendHeroLevel, isInGameScene, turnRewardCount, chipRewardCount, stoneRewardCount, heroRewardCount,
           coinsCount, random, inGameHeroList, inGameEnemyList, lastTimeCriticalHeroCount, map, currentDistrictId,
           exploratedDistrictIdList, keyCoor, isChestOpened, chestOpenedList, zoneTrapList, trapTriggeredEffectList,
           currentBossZoneIdx, serializableGridInfoDict, globalSkillEffectData, globalAuraEffectData, currentTurn,
           totalTurn, begunTurn, afterDefeat, firstTimeInMapScene, firstTimeInGameScene, skipped_dialog,
           mapSceneCharacterFacingLeft, bestComboBlockList, best_oneElement_DiceCleared, best_twoElement_DiceCleared,
           best_threeElement_DiceCleared, totalDamageInOneTurn, highest_totalDamageInOneTurn, cumulativeDamage,
           totalDiceCleared, continueRequireCredits, allDistrictGainedReward, allChestGainedReward,
           heroActiveSkillUsedCountDict, autoMode, usedAutoMode, feverMode, feverPoint, statistics, battleRoute,
           totalNormalBattles, totalChestBattles, totalBossBattles, missionBonusList, world_boss_id, reportPending,
           continueAskedAt)

    InGameData() = default;
    InGameData(const InGameData&) = delete; // heroes and enemies would be shared; copy through toValue and fromValue
    InGameData& operator=(const InGameData&) = delete;
    Value toValue() const;
    std::string packed() const; // the same in MessagePack, for files: JSON texts lose the last digit of some doubles
    void fromValue(const Value& saved);

    InGame_Hero* leaderHero() const;
    std::vector<InGame_Enemy*> allAlivesInGameEnemyList() const;
    InGame_Enemy* bossEnemyData() const; // none outside boss fights
    BossZone* currentBossZone() const;
    void setCurrentBossZone(int districtId); // the zone that holds the district; none if there is no such
    District* getCurrentDistrict() const;
    District* getNextDistrict() const; // on the route; none after its end
    bool isFirstBattleFirstTurn() const { return currentTurn == 1 && totalTurn == 0; }
    int totalBattles() const { return totalNormalBattles + totalChestBattles + totalBossBattles; }
    int currentBattle() const; // the place of the current district on the route
    bool ifBossGetkilledDialogShouldShow() const;

    Reward getGainedReward(bool missionComplete) const;
    void recordTotalDamage(std::int64_t damage); // dealt by heroes
    void updateDamageRecords();                  // at the end of a turn
};
