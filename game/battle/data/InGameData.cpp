/*
 * Saves and restores a mission's state and answers questions about it: who leads, which enemies
 * live, where on the route the battle is, and what has been earned. The lookups search the lists
 * anew on each call and return plain pointers to objects that the mission owns, or null when there
 * is no match. Damage gathers during a turn and is moved into the statistics when the turn's
 * records are updated.
 */
#include "game/battle/data/InGameData.h"

#include "engine/data/MessagePackWriter.h"

// The team isn't among the listed fields, so it is taken from the leader and stored once. Without
// a leader the entry is left out.
Value InGameData::toValue() const {
    auto saved = fieldsToValue(*this);
    if (auto* leader = leaderHero()) saved["team"] = ::toValue(*leader->team);
    return saved;
}

std::string InGameData::packed() const {
    MessagePackWriter out;
    out.bytes.reserve(1 << 20); // memory that nobody writes to costs nothing, growing does
    auto* leader = leaderHero();
    // A MessagePack map states its number of entries up front, so the team has to be announced
    // here before it is written below.
    out.writeFields(*this, leader ? 1 : 0);
    if (leader) out.writeText("team"), out.write(*leader->team);
    return std::move(out.bytes);
}

// The heroes must be read before the team can be joined to them. A snapshot without a team entry
// gives them a default one.
void InGameData::fromValue(const Value& saved) {
    fieldsFromValue(saved, *this);
    auto team = std::make_shared<InGame_Team>();
    if (auto* entry = saved.as_object().if_contains("team")) ::fromValue(*entry, *team);
    InGame_Team::join(team, inGameHeroList);
    globalSkillEffectData.dicefreeMoving = false; // the free move that was running then is over
}

InGame_Hero* InGameData::leaderHero() const {
    auto leader =
        std::ranges::find(inGameHeroList, InGame_Hero::Hero_Pos::Leader, [](auto& hero) { return hero->pos; });
    return leader == inGameHeroList.end() ? nullptr : leader->get();
}
std::vector<InGame_Enemy*> InGameData::allAlivesInGameEnemyList() const {
    std::vector<InGame_Enemy*> alive;
    for (auto& enemy : inGameEnemyList)
        if (enemy->alive()) alive.push_back(enemy.get());
    return alive;
}
// A fallen boss is returned too, which the check for the boss's last dialog relies on.
InGame_Enemy* InGameData::bossEnemyData() const {
    auto boss = std::ranges::find_if(inGameEnemyList, [](auto& enemy) { return enemy->isBoss; });
    return boss == inGameEnemyList.end() ? nullptr : boss->get();
}

BossZone* InGameData::currentBossZone() const {
    return map && currentBossZoneIdx >= 0 ? &map->bossZoneList.at(currentBossZoneIdx) : nullptr;
}
// Needs a map. The zone is kept as an index, which can be saved, unlike a pointer.
void InGameData::setCurrentBossZone(int districtId) {
    auto zone = std::ranges::find_if(map->bossZoneList, [=](auto& zone) { return zone.holds(districtId); });
    currentBossZoneIdx = zone == map->bossZoneList.end() ? -1 : static_cast<int>(zone - map->bossZoneList.begin());
}

District* InGameData::getCurrentDistrict() const {
    return map ? map->GetDistrict(currentDistrictId) : nullptr;
}
District* InGameData::getNextDistrict() const {
    auto current = std::ranges::find(battleRoute, currentDistrictId);
    // Null both for a district off the route and for the last one: on the route 3, 7, 9, district
    // 7 leads to 9, and 9 to nothing.
    if (current == battleRoute.end() || ++current == battleRoute.end()) return nullptr;
    return map->GetDistrict(*current);
}
// Counts from 0, and also gives 0 for a district that isn't on the route.
int InGameData::currentBattle() const {
    auto current = std::ranges::find(battleRoute, currentDistrictId);
    return current == battleRoute.end() ? 0 : static_cast<int>(current - battleRoute.begin());
}

bool InGameData::ifBossGetkilledDialogShouldShow() const {
    auto* zone = currentBossZone();
    if (!zone || !zone->fightingWithBoss) return false;
    auto* boss = bossEnemyData();
    if (!boss || boss->alive()) return false;
    // The 1 stands for the fall at hand: with three entries in the list, a count of 2 is enough.
    bool lastFight = zone->bossGetKilledCount + 1 >= std::ssize(zone->bossHpDivideList);
    return lastFight && !skipped_dialog && !zone->bossKilled_DialogDataList.empty();
}

Reward InGameData::getGainedReward(bool missionComplete) const {
    Reward gained;
    // Coins are assigned rather than added, so this must precede the addReward calls, or it would
    // overwrite coins they bring. District and chest rewards are granted even when the mission
    // isn't complete.
    if (missionComplete) gained.rewardDict[Reward::kCoin] = coinsCount;
    if (allDistrictGainedReward) gained.addReward(*allDistrictGainedReward);
    if (allChestGainedReward) gained.addReward(*allChestGainedReward);
    if (missionComplete && map) gained.addReward(map->mapReward);
    return gained;
}

void InGameData::recordTotalDamage(std::int64_t damage) {
    totalDamageInOneTurn += damage;
    cumulativeDamage += damage;
}
// Only the turn's sum is reset. After turns of 300 and 200 the highest stays 300 and the
// cumulative damage is 500.
void InGameData::updateDamageRecords() {
    if (totalDamageInOneTurn > highest_totalDamageInOneTurn) {
        highest_totalDamageInOneTurn = totalDamageInOneTurn;
        statistics.countTotalDamage(totalDamageInOneTurn);
    }
    statistics.cumulative_damage = cumulativeDamage;
    totalDamageInOneTurn = 0;
}
