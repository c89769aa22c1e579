#pragma once
#include "game/model/Reward.h"

// A day of the login bonus: how long it waits after the one before, and its gift
struct LoginBonusDay {
    std::int64_t interval = 0;
    Reward reward;

    static int after(int id); // after the last one comes the first again
    // From 1 on; none past the last. Who has all places for heroes or friends gets another gift in their stead.
    static std::optional<LoginBonusDay> find(int id, int hero_limit, int friend_limit);
};
