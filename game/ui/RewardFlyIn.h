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

struct RewardArrival {
    float startGFX = 0, timeToWait = 0.8f; // before the sparkles fly, and until they have arrived
    RewardFlight flight;
    std::function<void()> onClaimed; // the top bar shows the new amounts
    Ref<Object> fan;                 // whose pictures go back to their pool in the end
};
// The rest: sparkles fly to the lobby's bars, which then count anew.
Routine waitForUpdateTopBar(Ref<RewardCounters> lobby, Reward reward, RewardArrival arrival);
