#pragma once
#include "engine/base/Random.h"
#include "game/battle/data/District.h"
#include "game/core/WeightPicker.h"

#include <map>

// Joined districts of a mission with one boss. Its hit points are divided into shares, one for each fight.
struct BossZone {
    int currentBossDistrictId = 0;
    int previousGuessDistrictId = 0; // where the boss escaped from last
    int bossGetKilledCount = 0;      // boss fights won
    int guessBossFailCount = 0;      // fights won against minions since then
    bool fightingWithBoss = false;
    bool firstTimeMeetThisBoss = true;
    std::string displayAssetKey;
    std::vector<int> bossZoneDistrictList; // district ids, the boss's own first
    int bossRate = 0;
    int bossZoneId = 0, minionsZoneId = 0; // the boards of the two kinds of fight
    int bossGuessFailLimit = 0;            // after so many minion fights the boss comes wherever it stands
    std::vector<float> bossHpDivideList;   // its share in each fight
    std::optional<Reward> bossReward;
    InGame_EnemyList bossInGameEnemyList; // at full strength; each fight gets a copy
    int bossEnemyDataIdx = 0;             // which of them is the boss
    std::map<int, WeightPicker<std::shared_ptr<InGame_Enemy>>> enemyWeightPickers; // minions by display size
    WeightPicker<std::string> enemyFormatWeightPicker; // the display size for each place, 0 for an empty one
    std::vector<int> enterBossZone_DialogDataList, bossKilled_DialogDataList; // dialog ids
    DiceLimits bossDiceLimits, minionDiceLimits;
    FIELDS(BossZone, NoFields, currentBossDistrictId, previousGuessDistrictId, bossGetKilledCount, guessBossFailCount,
           fightingWithBoss, firstTimeMeetThisBoss, displayAssetKey, bossZoneDistrictList, bossRate, bossZoneId,
           minionsZoneId, bossGuessFailLimit, bossHpDivideList, bossReward, bossInGameEnemyList, bossEnemyDataIdx,
           enemyWeightPickers, enemyFormatWeightPicker, enterBossZone_DialogDataList, bossKilled_DialogDataList,
           bossDiceLimits, minionDiceLimits)

    bool isBossDead() const { return bossGetKilledCount >= static_cast<int>(bossHpDivideList.size()); }
    bool isStartedThisBossZone() const { return bossGetKilledCount + guessBossFailCount > 0; }
    bool holds(int districtId) const { return std::ranges::count(bossZoneDistrictList, districtId) > 0; }

    void initWithDistrict(const District& source_d, const Dict& districtData, std::vector<int> bossZoneDistrictList,
                          const EnemyDataList& allEnemyData, const Dict& allSkillDataDict);
    // The enemies of the next boss fight: the boss with its share, all others at full strength
    InGame_EnemyList bossInGameEnemyListCopyWithDividedHp() const;
    InGame_EnemyList GetRamdomMinionsEnemyDataList(Random& random) const;
    // After a won fight in the given district the boss flees to a neighbour of it, if one belongs to the zone.
    void bossMoveToNextRandomDistrict(const District& currentDistrict, Random& random);

private:
    void parsingBossMinionDict(const Dict& minionDict, const EnemyDataList& allEnemyData, const Dict& allSkillDataDict);
};
