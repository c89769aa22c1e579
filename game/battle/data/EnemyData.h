#pragma once
#include "engine/data/Fields.h"

#include <string>

// A row of tbl_enemy.
struct EnemyData {
    int enemy_id = 0;
    std::string name, asset_key;
    int element = 0, hp = 0, attack = 0;
    float defense = 0;
    int critical = 0;
    float critical_chance = 0;
    int passive_skill = 0, countdown = 0, level = 0;
    int display_size = 0; // 1 small, 2 medium, 3 large
    int race = 0, type = 0;
    FIELDS(EnemyData, NoFields, enemy_id, name, asset_key, element, hp, attack, defense, critical, critical_chance,
           passive_skill, countdown, level, display_size, race, type)
};
