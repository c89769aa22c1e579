#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/Reward.h"

// The chest on the home: it counts down to the next gift, and opens when it is due.
class UI_LoginBonus : public Component {
public:
    std::function<void()> tuto_callback; // once, after the next opening

    Ref<Button> claimBtn, rewardInfoShowBtn;
    Ref<Object> glow, lightPt, endPt;
    Ref<SkeletonAnimation> chest;
    Ref<Label> timerLabel;
    Ref<Sprite> rewardIcon;
    FIELDS(UI_LoginBonus, NoFields, claimBtn, rewardInfoShowBtn, glow, lightPt, endPt, chest, timerLabel, rewardIcon)

protected:
    void onCreated() override;
    void onEnabled() override;

private:
    void showWaiting(bool due);
    Routine countDown();
    Routine claim();
    Routine open(Reward given, Reward shown, bool heroes);
    Routine play(std::string_view animation);
};
