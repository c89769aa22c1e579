/*
 * Builds an enemy's skill pool from two dictionaries: the pool's own entry gives the way of
 * choosing and the ids on offer, and the skill data gives each id its name and rules.
 */
#include "game/battle/data/EnemySkillPool.h"

#include "game/model/Entries.h"

EnemySkillPool::EnemySkillPool(const Dict& pool, const Dict& allSkillDataDict) {
    int select = 0, preemptive = 0;
    readEntries(pool, "select", select, "duration", duration, "preemptive", preemptive);
    selectMethod = select == 0 ? SkillSelectMethod::In_Random : SkillSelectMethod::In_Series;
    triggerEvent = preemptive == 0 ? PoolEvent::Normal : PoolEvent::Preemptive;

    std::string sound; // a skill without one takes that of the skill before
    for (auto& [id, candidate] : pool.at("skill").as_object()) {
        auto& skill = skillList.emplace_back();
        skill.skill_id = ObjectExtensions::ToInt(Value(id));
        readEntries(candidate.as_object(), "priority", skill.priority, "asset_key", skill.asset_key);
        readOptional(candidate.as_object(), "sound", sound);
        skill.soundAssetBundleInfo_activeSkill = sound;
        // Declared inside the loop, unlike the sound, so a skill without "extra" doesn't inherit
        // the rules of the one before.
        std::string rules;
        // Throws for an id that the skill data lacks.
        auto& definition = allSkillDataDict.at(id).as_object();
        readEntries(definition, "name", skill.skillName);
        readOptional(definition, "extra", rules);
        skill.enemySkillDataList = loadSkillRules(rules);
    }
}
