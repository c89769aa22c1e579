#pragma once
#include "engine/anim/SkeletonAnimation.h"

// A video for a gift, on the home. It comes back some time after the last one.
class VideoOffer : public Component {
public:
    void onGaChaClick();

    Ref<Object> gachaGO, videoBubble, rewardGiftObj;
    Ref<SkeletonAnimation> gachaAnimator; // sits by the goddess, and tells of mail
    FIELDS(VideoOffer, NoFields, gachaGO, videoBubble, rewardGiftObj, gachaAnimator)
    OPERATIONS(VideoOffer, NoOperations, onGaChaClick)

protected:
    void onEnabled() override {
        start(wait(), "wait");
        start(playMascot(), "mascot");
    }

private:
    Routine wait();
    Routine playVideoBubble();
    Routine scalingRewardGift();
    Routine playMascot();
    Routine offer();
    void show(bool on);
};
