#include "game/battle/data/EnemySkillPool.h"

#include "game/core/ObjectExtensions.h"

using namespace ObjectExtensions;

EnemySkillPool::EnemySkillPool(const Dict& pool, const Dict& allSkillDataDict)
    : selectMethod(ToInt(pool.at("select")) == 0 ? SkillSelectMethod::In_Random : SkillSelectMethod::In_Series),
      duration(ToInt(pool.at("duration"))),
      triggerEvent(ToInt(pool.at("preemptive")) == 0 ? PoolEvent::Normal : PoolEvent::Preemptive) {
    std::string sound; // a skill without one takes that of the skill before
    for (auto& [id, entry] : pool.at("skill").as_object()) {
        auto& candidate = entry.as_object();
        auto& definition = allSkillDataDict.at(id).as_object();
        CompleteEnemySkillData skill;
        skill.skill_id = ToInt(Value(id));
        skill.skillName = ToText(definition.at("name"));
        skill.priority = ToInt(candidate.at("priority"));
        skill.asset_key = ToText(candidate.at("asset_key"));
        if (auto* named = candidate.if_contains("sound")) sound = ToText(*named);
        skill.soundAssetBundleInfo_activeSkill = sound;
        if (auto* rules = definition.if_contains("extra"); rules && rules->is_string())
            skill.enemySkillDataList = loadSkillRules(std::string_view(rules->get_string()));
        skillList.push_back(std::move(skill));
    }
}
