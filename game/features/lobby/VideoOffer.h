#pragma once
#include "engine/anim/SkeletonAnimation.h"

// A video for a gift, on the home. It comes back some time after the last one.
class VideoOffer : public Component {
public:
    void onGaChaClick();
    void setGachaAnim() { start(playMascot(), "mascot"); } // a template may call it

    Ref<Object> gachaGO, rewardGiftObj;
    OptionalRef<SkeletonAnimation> gachaAnimator; // beside the bubble; tells of mail
    FIELDS(VideoOffer, NoFields, gachaGO, rewardGiftObj, gachaAnimator)
    OPERATIONS(VideoOffer, NoOperations, onGaChaClick, setGachaAnim)

protected:
    void onEnabled() override { start(wait(), "wait"); }

private:
    Routine wait();
    Routine playVideoBubble();
    Routine scalingRewardGift();
    Routine playMascot();
    Routine offer();
    void show(bool on);
};
