#pragma once
#include "game/core/DataModelBase.h"

#include <string>
#include <utility>
#include <vector>

// What becomes of heroes, and for what

using IdQuantities = std::vector<std::pair<int, int>>; // in the table's order

// A row of tbl_hero_evolve
struct HeroEvolveData : DataModelBase {
    int hero_evolve_id = 0, evolve_from = 0, evolve_into = 0; // hero definitions
    std::string requirement;
    IdQuantities requireItems;
    int cost = 0; // coins
    FIELDS(HeroEvolveData, DataModelBase, hero_evolve_id, evolve_from, evolve_into, requirement)

protected:
    void parse() override;
};

// A row of tbl_hero_merge
struct HeroMergeData : DataModelBase {
    int hero_merge_id = 0, hero_id = 0; // the result's definition
    std::string requirement;
    IdQuantities requireHeroes, requireItems;
    int cost = 0; // coins
    FIELDS(HeroMergeData, DataModelBase, hero_merge_id, hero_id, requirement)

protected:
    void parse() override;
};
