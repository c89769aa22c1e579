#pragma once
#include "game/model/UserHero.h"

#include <span>
#include <utility>
#include <vector>

// What merging heroes makes of them. The screen promises it, and the server keeps it.
struct MergeMaterial {
    static MergeMaterial of(const UserHero& hero);
    const HeroData* heroData = nullptr;
    int level = 1, exp = 0, talentSlots = 0;
    std::vector<std::pair<int, int>> talents; // their ids and levels
};
struct MergedHero {
    int level = 1, talentSlots = 0;
    std::vector<std::pair<int, int>> talents; // the best first, no two of one group

    static MergedHero of(const HeroData& result, std::span<const MergeMaterial> materials);
};
