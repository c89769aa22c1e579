#pragma once
#include <functional>
#include <vector>

// How experience fills the player's bar: a step for each level that he passes
struct LevelStep {
    int level = 0, takes = 0; // how much experience; 0 on the last level
    float from = 0, to = 0;   // shares of the bar
    bool levelUp = false;     // its end is the next level
    bool operator==(const LevelStep&) const = default;
};

// From before the gain up to now. expOf says how much a level takes, 0 for the last one, whose bar is always full.
std::vector<LevelStep> levelClimb(int level, int exp, int gained, const std::function<int(int)>& expOf);
