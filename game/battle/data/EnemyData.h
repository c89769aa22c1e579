#pragma once
#include "game/core/DataModelBase.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The definition of an enemy, a row of tbl_enemy
struct EnemyData : DataModelBase {
    int enemy_id = 0;
    std::string name, asset_key;
    int element = 0, hp = 0, attack = 0;
    float defense = 0;
    int critical = 0;
    float critical_chance = 0;
    int passive_skill = 0, countdown = 0, level = 0;
    int display_size = 0; // 1 small, 2 medium, 3 large
    int race = 0, type = 0;
    FIELDS(EnemyData, DataModelBase, enemy_id, name, asset_key, element, hp, attack, defense, critical, critical_chance,
           passive_skill, countdown, level, display_size, race, type)

    static constexpr std::string_view unknownAssetKey = "hero_9999"; // the picture of one without a row
};
using EnemyDataList = std::vector<std::shared_ptr<const EnemyData>>;

// What the boss information says of an enemy's passive skill, a row of tbl_enemy_skill. The fight goes by the skills
// that come with the mission.
struct EnemySkillData : DataModelBase {
    int enemy_skill_id = 0;
    std::string name, description, weakness; // text keys
    int type = 0;
    std::string extra;
    FIELDS(EnemySkillData, DataModelBase, enemy_skill_id, name, description, weakness, type, extra)
};
