/*
 * Builds a boss zone from mission data and supplies the enemies of its fights. initWithDistrict
 * copies the enemy list of an already parsed district, then reads the hit point shares, dice
 * limits and weighted minion pools. Later, bossGetKilledCount selects the share for a boss fight,
 * while a minion fight draws a formation first and then a minion for its places.
 */
#include "game/battle/data/BossZone.h"

#include "engine/base/Log.h"
#include "game/model/Entries.h"

#include <cmath>
#include <ranges>

using namespace ObjectExtensions;

// Needs a fresh zone: shares and minion pools are appended, so a second call would add them twice.
void BossZone::initWithDistrict(const District& source_d, const Dict& districtData, std::vector<int> districts,
                                const EnemyDataList& allEnemyData, const Dict& allSkillDataDict) {
    currentBossDistrictId = source_d.districtId;
    bossInGameEnemyList = source_d.inGameEnemyList;
    bossZoneDistrictList = std::move(districts);

    // If no enemy stands at the given position, bossEnemyDataIdx keeps its value, 0 in a fresh
    // zone.
    if (auto* position = districtData.if_contains("boss_position")) {
        auto boss = std::ranges::find(bossInGameEnemyList, ToInt(*position),
                                      [](auto& enemy) { return static_cast<int>(enemy->pos); });
        if (boss == bossInGameEnemyList.end())
            logError("Boss Idx == -1. Maybe position key not valid: {}", ToInt(*position));
        else
            bossEnemyDataIdx = static_cast<int>(boss - bossInGameEnemyList.begin());
    }
    auto shown =
        std::ranges::find(bossInGameEnemyList, source_d.display_enemy_id, [](auto& enemy) { return enemy->enemy_id; });
    displayAssetKey =
        shown == bossInGameEnemyList.end() ? std::string(EnemyData::unknownAssetKey) : (*shown)->asset_key;

    std::string shares;
    readEntries(districtData, "boss_hp_divide", shares);
    readOptional(districtData, "boss_rate", bossRate, "boss_zone_id", bossZoneId, "boss_minion_zone_id", minionsZoneId,
                 "boss_fail_retry", bossGuessFailLimit, "boss_reward", bossReward);
    // A text of "0.4,0.6" gives two shares, so isBossDead holds after two won boss fights.
    for (auto share : std::views::split(shares, ','))
        bossHpDivideList.push_back(ToFloat(Value(std::string_view(share.begin(), share.end()))));
    if (bossHpDivideList.size() > 1 && bossZoneDistrictList.size() <= 1)
        logError("Data Error: boss hp divide count > bossZone size");

    bossDiceLimits = DiceLimits::read(districtData, "boss_");
    minionDiceLimits = DiceLimits::read(districtData, "boss_minion_");
    parsingBossMinionDict(objectAt(districtData, "boss_minion_pool"), allEnemyData, allSkillDataDict);
}

void BossZone::parsingBossMinionDict(const Dict& minionDict, const EnemyDataList& allEnemyData,
                                     const Dict& allSkillDataDict) {
    // Minions get P_Nil here because their place is known only once a formation is drawn.
    for (auto& entry : listAt(minionDict, "pool")) {
        auto minion = InGame_Enemy::createFrom(allEnemyData, entry.at("_v").as_object(), InGame_Enemy::Enemy_Pos::P_Nil,
                                               allSkillDataDict);
        enemyWeightPickers[minion->display_size].Add(ToInt(entry.at("_w")), minion);
    }
    for (auto& entry : listAt(minionDict, "enemy_format"))
        enemyFormatWeightPicker.Add(ToInt(entry.at("_w")), ToText(entry.at("_v")));
}

// Copies the enemies, not just the pointers, so the stored ones keep full strength for the next
// fight. Once isBossDead holds there is no share left and at() throws.
InGame_EnemyList BossZone::bossInGameEnemyListCopyWithDividedHp() const {
    InGame_EnemyList enemies;
    for (auto& enemy : bossInGameEnemyList) enemies.push_back(std::make_shared<InGame_Enemy>(*enemy));
    auto& boss = *enemies.at(bossEnemyDataIdx);
    boss.isBoss = true;
    // Rounding up keeps a tiny share from ending at 0: 0.5 of 1001 is 500.5 and becomes 501.
    boss.hp =
        static_cast<std::int64_t>(std::ceil(bossHpDivideList.at(bossGetKilledCount) * static_cast<float>(boss.hp)));
    boss.updateHpMaxAndCurrent(true);
    return enemies;
}

InGame_EnemyList BossZone::GetRamdomMinionsEnemyDataList(Random& random) const {
    InGame_EnemyList minions;
    if (enemyFormatWeightPicker.empty()) return minions;
    auto format = enemyFormatWeightPicker.GetRandomElement(random);
    // The index is the place and the digit the size: "102" puts a minion of size 1 at place 1 and
    // one of size 2 at place 3. A size without a pool leaves its place empty and doesn't shift the
    // later ones.
    for (std::size_t i = 0; i < format.size(); ++i) {
        auto pool = enemyWeightPickers.find(format[i] - '0');
        if (pool == enemyWeightPickers.end()) continue;
        auto minion = std::make_shared<InGame_Enemy>(*pool->second.GetRandomElement(random));
        minion->place(static_cast<InGame_Enemy::Enemy_Pos>(i + 1));
        minions.push_back(std::move(minion));
    }
    return minions;
}

void BossZone::bossMoveToNextRandomDistrict(const District& currentDistrict, Random& random) {
    std::vector<int> ways;
    for (int id : currentDistrict.neighbourDistrictId)
        if (holds(id)) ways.push_back(id);
    if (ways.empty()) { // the boss stays where it is
        logError("BossZone Bug: not enough space for boss escape!");
        return;
    }
    // Set only when the boss really moves; without a way out both district ids stay unchanged.
    previousGuessDistrictId = currentDistrict.districtId;
    currentBossDistrictId = random.pick(ways);
}
