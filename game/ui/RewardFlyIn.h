#pragma once
#include "engine/ui/Sprite.h"
#include "game/ui/TweenHelper.h"

// The row's gift opens, and pictures of what was in it rise as a small fan from `fan` to `end` and fade. Gifts have an
// open picture under their name and "_open".
void createFlyingRewardSprite(Sprite& gift, Object& end, const Reward& reward, Widget& fan);
