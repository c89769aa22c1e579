/*
 * Builds an enemy from mission data and runs its countdown and its own hit points. createFrom
 * reads the stats, adds what the definition knows, loads the skills and signs the passive ones
 * through place. In battle the countdown tells when the enemy acts, and updateCurrentHp notes the
 * blow that fells it and whether a passive rule answers that death.
 */
#include "game/battle/data/InGame_Enemy.h"

#include "engine/base/Log.h"
#include "game/model/Entries.h"

#include <cmath>

std::shared_ptr<InGame_Enemy> InGame_Enemy::createFrom(const EnemyDataList& allEnemyData, const Dict& enemyDataDict,
                                                       Enemy_Pos pos, const Dict& allSkillDataDict) {
    auto made = std::make_shared<InGame_Enemy>();
    auto& enemy = *made;
    int element = 0;
    readEntries(enemyDataDict, "enemy_id", enemy.enemy_id, "hp", enemy.hp, "attack", enemy.attack, "critical",
                enemy.critical, "critical_chance", enemy.criticalChance, "defense", enemy.defense, "level", enemy.level,
                "swallow_count", enemy.swallowCount, "damage_rate", enemy.damageRate, "defense_rate", enemy.defenseRate,
                "element", element, "display_size", enemy.display_size, "countdown", enemy.max_CD);
    readOptional(enemyDataDict, "drop_reward", enemy.dropReward);
    enemy.element = Element(element);
    // A new enemy waits out a full countdown before it first acts.
    enemy.current_CD = enemy.max_CD;
    enemy.ownHitPoints.maxHp = enemy.ownHitPoints.currentHp = enemy.hp;
    auto definition = std::ranges::find(allEnemyData, enemy.enemy_id, [](auto& row) { return row->enemy_id; });
    if (definition != allEnemyData.end()) {
        enemy.asset_key = (*definition)->asset_key;
        enemy.characterType = (*definition)->type;
        enemy.race = (*definition)->race;
    } else {
        logError("Enemy {} has no definition", enemy.enemy_id);
        enemy.asset_key = EnemyData::unknownAssetKey;
    }

    for (auto& pool : listAt(enemyDataDict, "skill_pool"))
        enemy.enemySkillPoolList.emplace_back(pool.as_object(), allSkillDataDict);
    int passiveSkill = 0;
    readOptional(enemyDataDict, "passive_skill", passiveSkill);
    // Only a skill of type 1 gives passive rules. An id above 0 that is not among the skills
    // throws and ends the whole creation.
    if (passiveSkill > 0) {
        int type = 0;
        std::string rules;
        readEntries(allSkillDataDict.at(std::to_string(passiveSkill)).as_object(), "type", type, "extra", rules);
        // The text's rules come unsorted, but rulesFor searches by halves and needs them in the
        // order of their events.
        if (type == 1) enemy.passiveSkillDataList = inOrderOfEvents(loadSkillRules(rules));
    }
    // Has to follow the loading of the passive rules, since place signs only those already there.
    enemy.place(pos);
    return made;
}

// Signs the rules anew at each move: enemy 7 at P_2 owns its rules as 7_p:2.
void InGame_Enemy::place(Enemy_Pos newPos) {
    pos = newPos;
    for (auto& rule : passiveSkillDataList)
        rule.ownner_id = std::to_string(enemy_id) + "_p:" + std::to_string(static_cast<int>(pos));
}

// With a max_CD of 3 the calls give false, false, true and start over; with 1, each call gives
// true.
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

// With 50 of 100 left and a new maximum of 150, proportional leaves 75, otherwise 50 stay. At
// least 1 is left to the living, so a change of stats can't kill. The old maximum is needed for
// the share and is therefore replaced last.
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
    // Goes on only for the blow that took the last hit points, so later hits on a fallen enemy
    // don't overwrite beforeDieHp.
    if (old <= 0 || current > 0) return;
    beforeDie = old;
    if (!rulesFor(passiveSkillDataList, TriggerEvent::OnEnemyDeath).empty()) isAttackBeforeDeath = true;
}
