#pragma once
#include "game/model/UserHero.h"
#include "game/ui/PopupBaseControllerV2.h"

// The bar below a hero who can be summoned from chips
struct ChipSummon {
    int owned = 0, needed = 0;
    bool enabled = false;
    std::function<void()> summon;
};

// Shows one hero from close by, over the whole screen: his strengths, his skills, where he comes from. The player's own
// heroes can be locked there. The answer is given once it closes; nothing is shown for no hero.
//
//     co_await ShowHeroDetail(hero);
PopupAnswer ShowHeroDetail(UserHeroPtr userHero, bool enableLock = true, std::optional<ChipSummon> chips = {});
