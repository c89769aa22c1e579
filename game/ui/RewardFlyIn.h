#pragma once
#include "engine/ui/Sprite.h"
#include "game/ui/TweenHelper.h"

// What claimed rewards need of the lobby: where they are counted, and that it counts anew.
class RewardCounters {
public:
    virtual RewardTargets rewardTargets() const = 0;
    virtual void updateTopBar() = 0;

protected:
    ~RewardCounters() = default;
};

// The row's gift opens, and pictures of what was in it rise as a small fan from `fan` to `end` and fade. Gifts have an
// open picture under their name and "_open".
void createFlyingRewardSprite(Sprite& gift, Object& end, const Reward& reward, Widget& fan);
