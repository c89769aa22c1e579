#pragma once
#include "engine/anim/SkeletonAnimation.h"

// Marks the bones on which displays rely, for whoever draws a figure.
class BoneChecker : public Component {
public:
    void init(SkeletonAnimation& figure);

    Ref<BoneFollower> root, ground, hitPoint, target, emitter;
    FIELDS(BoneChecker, NoFields, root, ground, hitPoint, target, emitter)
};

// Sparks and a sound where a figure's animation asks for them: at its events GfxHelper00 to GfxHelper06.
class TarvelAnimationEventReceiver : public Component {
public:
    void listenTo(TrackEntry& animation);

    std::vector<Ref<Object>> gfxHelper; // the places
    FIELDS(TarvelAnimationEventReceiver, NoFields, gfxHelper)

protected:
    void onDespawned() override;
};
