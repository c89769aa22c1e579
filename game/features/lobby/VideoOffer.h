#pragma once
#include "engine/scene/ComponentType.h"

// A video for a gift, on the home. It comes back some time after the last one.
class VideoOffer : public Component {
public:
    void onGaChaClick();

    Ref<Object> gachaGO, rewardGiftObj;
    FIELDS(VideoOffer, NoFields, gachaGO, rewardGiftObj)
    OPERATIONS(VideoOffer, NoOperations, onGaChaClick)

protected:
    void onEnabled() override { start(wait(), "wait"); }

private:
    Routine wait();
    Routine playVideoBubble();
    Routine scalingRewardGift();
    Routine offer();
    void show(bool on);
};
