#pragma once
#include "engine/ui/FollowTarget.h"
#include "engine/ui/Sprite.h"
#include "game/features/constellation/UI_ConstellationStarNode.h"

// Over a star that the player has looked at: how much it holds
class UI_StarDeterminedMarker : public Component {
public:
    void show(UI_ConstellationStarNode& star);
    Object* target() const { return followTarget->target; }

    Ref<Sprite> markerSprite;
    Ref<FollowTarget> followTarget;
    FIELDS(UI_StarDeterminedMarker, NoFields, markerSprite, followTarget)
};
