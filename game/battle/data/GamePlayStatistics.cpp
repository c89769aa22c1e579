#include "game/battle/data/GamePlayStatistics.h"

void GamePlayStatistics::countTotalDamage(std::int64_t totalDamage) {
    highest_damage = totalDamage;
    total_damage.clear();
    for (int level : {1000000, 500000, 100000, 50000, 10000, 5000, 1000})
        if (level < totalDamage) total_damage[level] = 1;
}
