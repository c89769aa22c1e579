#pragma once
#include "game/battle/data/InGame_Enemy.h"

// How many dice the board of a battle carries.
struct DiceLimits {
    float maxDicePercentage = 0; // of the board's cells
    int two_ElementDice_limit = 0, three_ElementDice_limit = 0;
    FIELDS(DiceLimits, NoFields, maxDicePercentage, two_ElementDice_limit, three_ElementDice_limit)

    // The entries of a mission's data have the same names behind different prefixes.
    static DiceLimits read(const Dict& entry, std::string_view prefix);
};

// One node of the district graph that a mission runs over.
struct District {
    enum class DistrictType {
        vacant,
        start,
        end,
        battle_1,
        battle_2,
        coin_add,
        hp_add,
        hp_minus,
        status_trap,
        activeSkillCountdown_minus,
        chest,
        boss,
        next,
        bosszone,
        activeSkillCountdown_add
    };

    int districtId = 0; // the cell of the stage's grid, from 1
    DistrictType type = DistrictType::vacant;
    std::vector<int> neighbourDistrictId;
    int zone_id = 0; // the board of its battles
    InGame_EnemyList inGameEnemyList;
    int coinChanged = 0;
    float hpChangedPercentage = 0; // of the team's maximum hit points
    int activeSkillCDMinus = 0;
    int display_enemy_id = 0, display_item_id = 0;
    std::string ground_image;
    int ground_imageCenterX = 0, ground_imageCenterY = 0; // pixels
    std::optional<Reward> districtReward, chestReward;
    DiceLimits diceLimits;
    FIELDS(District, NoFields, districtId, type, neighbourDistrictId, zone_id, inGameEnemyList, coinChanged,
           hpChangedPercentage, activeSkillCDMinus, display_enemy_id, display_item_id, ground_image,
           ground_imageCenterX, ground_imageCenterY, districtReward, chestReward, diceLimits)

    // From its entry in the mission's data, the definitions of the mission's enemies and all its skills
    void parsingJsonData(const Dict& districtData, const EnemyDataList& allEnemyData, const Dict& allSkillDataDict);
    bool inBossZone() const { return type == DistrictType::boss || type == DistrictType::bosszone; }
};
ENUMERATORS(District::DistrictType, vacant, start, end, battle_1, battle_2, coin_add, hp_add, hp_minus, status_trap,
            activeSkillCountdown_minus, chest, boss, next, bosszone, activeSkillCountdown_add)

// The picture of a way between two districts.
struct Link {
    std::string ground_image;
    int ground_imageCenterX = 0, ground_imageCenterY = 0;
    FIELDS(Link, NoFields, ground_image, ground_imageCenterX, ground_imageCenterY)

    void parsingJsonData(const Dict& linkData);
};
