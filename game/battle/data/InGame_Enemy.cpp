#include "game/battle/data/InGame_Enemy.h"

#include "engine/base/Log.h"
#include "game/battle/data/District.h"
#include "game/battle/data/EnemyData.h"
#include "game/core/ObjectExtensions.h"

#include <cmath>

using namespace ObjectExtensions;

std::shared_ptr<InGame_Enemy> InGame_Enemy::createFrom(const EnemyDataList& allEnemyData, const Dict& enemyDataDict,
                                                       Enemy_Pos pos, const Dict& allSkillDataDict) {
    auto made = std::make_shared<InGame_Enemy>();
    auto& enemy = *made;
    enemy.enemy_id = ToInt(enemyDataDict.at("enemy_id"));
    auto definition = std::ranges::find(allEnemyData, enemy.enemy_id, [](auto& row) { return row->enemy_id; });
    if (definition != allEnemyData.end()) {
        enemy.asset_key = (*definition)->asset_key;
        enemy.characterType = (*definition)->type;
        enemy.race = (*definition)->race;
    } else {
        logError("Enemy {} has no definition", enemy.enemy_id);
        enemy.asset_key = EnemyData::unknownAssetKey;
    }
    enemy.hp = ToInt64(enemyDataDict.at("hp"));
    enemy.attack = ToInt64(enemyDataDict.at("attack"));
    enemy.critical = ToInt64(enemyDataDict.at("critical"));
    enemy.criticalChance = ToDouble(enemyDataDict.at("critical_chance"));
    enemy.defense = ToDouble(enemyDataDict.at("defense"));
    enemy.level = ToInt(enemyDataDict.at("level"));
    enemy.swallowCount = ToInt(enemyDataDict.at("swallow_count"));
    enemy.damageRate = ToDouble(enemyDataDict.at("damage_rate"));
    enemy.defenseRate = ToDouble(enemyDataDict.at("defense_rate"));
    enemy.element = Element(ToInt(enemyDataDict.at("element")));
    enemy.display_size = ToInt(enemyDataDict.at("display_size"));
    enemy.max_CD = enemy.current_CD = ToInt(enemyDataDict.at("countdown"));
    enemy.ownHitPoints.maxHp = enemy.ownHitPoints.currentHp = enemy.hp;
    if (auto& reward = enemyDataDict.at("drop_reward"); !reward.is_null()) enemy.dropReward.emplace(reward);

    if (auto& pools = enemyDataDict.at("skill_pool"); pools.is_array())
        for (auto& pool : pools.get_array()) enemy.enemySkillPoolList.emplace_back(pool.as_object(), allSkillDataDict);

    auto* passive = enemyDataDict.if_contains("passive_skill");
    if (int id = passive ? ToInt(*passive) : 0; id > 0) {
        auto& skill = allSkillDataDict.at(std::to_string(id)).as_object();
        if (auto& rules = skill.at("extra"); ToInt(skill.at("type")) == 1 && rules.is_string())
            enemy.passiveSkillDataList = inOrderOfEvents(loadSkillRules(std::string_view(rules.get_string())));
    }
    enemy.place(pos);
    return made;
}

void InGame_Enemy::place(Enemy_Pos newPos) {
    pos = newPos;
    for (auto& rule : passiveSkillDataList)
        rule.ownner_id = std::to_string(enemy_id) + "_p:" + std::to_string(static_cast<int>(pos));
}

bool InGame_Enemy::updateEnemyCD_And_ResetIfAction() {
    if (--current_CD > 0) return false;
    current_CD = max_CD;
    ++actionCount;
    return true;
}

EnemySkillPool* InGame_Enemy::currentSkillPool() {
    return currentSkillPoolIdx >= 0 && currentSkillPoolIdx < std::ssize(enemySkillPoolList)
               ? &enemySkillPoolList[currentSkillPoolIdx]
               : nullptr;
}

void InGame_Enemy::updateHpMaxAndCurrent(bool proportional) {
    auto& [max, current, beforeDie] = ownHitPoints;
    auto newMax = std::llrint(realHp_plus_skillFix());
    if (current > 0) {
        double left = proportional
                          ? static_cast<double>(current) / static_cast<double>(max) * static_cast<double>(newMax)
                          : static_cast<double>(std::min<std::int64_t>(current, newMax));
        current = std::max(1LL, std::llrint(left));
    }
    max = newMax;
}

void InGame_Enemy::updateCurrentHp(std::int64_t diff) {
    auto& [max, current, beforeDie] = ownHitPoints;
    auto old = current;
    // In single precision, unlike the team's
    current =
        static_cast<std::int64_t>(std::min(std::max(0.f, static_cast<float>(current + diff)), static_cast<float>(max)));
    if (old <= 0 || current > 0) return;
    beforeDie = old;
    if (!rulesFor(passiveSkillDataList, TriggerEvent::OnEnemyDeath).empty()) isAttackBeforeDeath = true;
}
