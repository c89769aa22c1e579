#pragma once
#include "game/model/Reward.h"

// A step of a stage's bonus goals
struct MissionAchievement : DataModelBase {
    int theme_id = 0, map_id = 0;
    int id = 0;
    std::string name, description; // localisation keys
    int step = 0;                  // its place in the stage's list
    float progress = 0;
    bool unlocked = false; // the goal is reached
    Reward reward;
    bool claimed = false;
    FIELDS(MissionAchievement, DataModelBase, theme_id, map_id, id, name, description, step, progress, unlocked, reward,
           claimed)

    MissionAchievement() = default;
    MissionAchievement(const Dict& source, int theme_id, int map_id);
};
