/*
 * Goes back from the experience of now to the level where the gain began, then forward again with
 * one step for each level.
 */
#include "game/features/missions/LevelClimb.h"

#include <algorithm>

std::vector<LevelStep> levelClimb(int level, int exp, int gained, const std::function<int(int)>& expOf) {
    // At level 5 with 30 experience after a gain of 100, before is -70; if level 4 takes 80, it
    // becomes 10 and the climb starts at level 4 with an eighth of the bar filled.
    int before = exp - gained, first = level;
    while (before < 0 && first > 1 && expOf(first - 1) > 0) before += expOf(--first);

    std::vector<LevelStep> steps;
    for (int at = first; at <= level; ++at) {
        int takes = expOf(at);
        auto share = [takes](int part) {
            // A level that takes nothing has a full bar, which also avoids dividing by zero.
            return takes > 0 ? std::clamp(static_cast<float>(part) / static_cast<float>(takes), 0.f, 1.f) : 1;
        };
        bool levelUp = at < level;
        steps.push_back({at, takes, share(at == first ? before : 0), levelUp ? 1 : share(exp), levelUp});
    }
    return steps;
}
