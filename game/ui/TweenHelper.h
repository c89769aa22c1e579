#pragma once
#include "engine/anim/Tween.h"
#include "engine/ui/Widget.h"
#include "game/model/Reward.h"

// Where the lobby counts what the player has: rewards fly there. All places are in the world.
struct RewardTargets {
    glm::vec3 coin{0}, exp{0}, credit{0}, energy{0}, power{0}; // on the top bar
    glm::vec3 heroes{0}, friends{0}, backpack{0};              // on the bottom bar
};
struct RewardFlight {
    glm::vec3 coinFrom{0}, expFrom{0}, giftFrom{0};
    bool skipBotBar = false;
    std::optional<glm::vec3> destination; // of everything, instead of the lobby's bars
};

// Ready-made effects. A blink goes on until another one starts on the widget or somebody stops the widget's tweens.
namespace TweenHelper {
using OnLoop = std::function<void(int)>; // with the loops done so far

// Each cycle fades out and in again; `changed` is called while the widget can't be seen, to change what it shows.
Tween FadeInOut(Widget& widget, float showTime, float duration, OnLoop changed = {});
Tween FadeInOutV2(Widget& widget, float showTime, float hideTime, float duration, OnLoop changed = {});
Tween FadeOutIn(Widget& widget, float showTime, float hideTime, float duration, OnLoop shown = {});
constexpr Colour shortOf{1, 0.45f, 0.4f}; // numbers that are too small, readable on dark grounds
Tween FadeInOutWithColor(Widget& widget, Colour to, float showTime, float duration);
void FadeInOutWithSprites(const std::vector<Widget*>& first, const std::vector<Widget*>& second, float showTime,
                          float duration); // two groups take turns

// From so far aside to its place
Tween slideIn(Object& object, float from, float duration);

Tween GFXFlyAndBurst(glm::vec3 from, glm::vec3 to);

// One sparkle for each kind of reward, all at once.
Tween claimRewardEffect(const RewardTargets& targets, const Reward& reward, const RewardFlight& flight,
                        std::function<void()> onTweenComplete = {});
} // namespace TweenHelper
