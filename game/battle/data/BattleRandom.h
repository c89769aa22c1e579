#pragma once
#include "engine/base/Random.h"
#include "engine/scene/World.h"

// What decides a battle draws from this source and nothing else does, so the same seed and moves give the same battle.
struct BattleRandom : Random {
    static BattleRandom& get() { return World::current().service<BattleRandom>(); }
};
