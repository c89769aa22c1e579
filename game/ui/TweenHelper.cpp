/*
 * Builds the looping blinks, slides and reward flights of the UI as tweens. The blinks first stop
 * whatever runs on the widget and then tag their endless cycle with it, so that a later blink can
 * stop them in turn. A reward flight is a spark moved by a tween and replaced by a burst at its
 * end; claimRewardEffect() joins one for each kind it knows into a single sequence.
 */
#include "game/ui/TweenHelper.h"

#include "engine/scene/World.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"

namespace {
void stopTweens(Widget& widget) {
    World::current().service<Tweens>().stop(&widget);
}

// One cycle waits firstPause, fades to firstAlpha, waits secondPause and fades to secondAlpha.
// Pauses of 2 and 1 with a duration of 0.5 make a cycle of 2 + 0.5 + 1 + 0.5 = 4 seconds.
struct Blink {
    float firstPause, firstAlpha, secondPause, secondAlpha, duration;
    Ease firstEase = Ease::Linear, secondEase = Ease::Linear;
};
Tween blink(Widget& widget, float startAlpha, const Blink& blink, const TweenHelper::OnLoop& between = {}) {
    stopTweens(widget);
    widget.setAlpha(startAlpha);
    Tween cycle = sequence();
    cycle.wait(blink.firstPause).append(fadeTo(widget, blink.firstAlpha, blink.duration).ease(blink.firstEase));
    // Runs once the first fade is over; the first call gets 0. The counter sits behind a pointer
    // because the lambda isn't mutable and couldn't change a captured int.
    if (between) cycle.append([between, loops = std::make_shared<int>(0)] { between((*loops)++); });
    cycle.wait(blink.secondPause).append(fadeTo(widget, blink.secondAlpha, blink.duration).ease(blink.secondEase));
    return cycle.loops(-1).id(&widget).target(widget.object());
}
} // namespace

Tween TweenHelper::FadeInOut(Widget& widget, float showTime, float duration, OnLoop changed) {
    return FadeInOutV2(widget, showTime, showTime, duration, std::move(changed));
}
Tween TweenHelper::FadeInOutV2(Widget& widget, float showTime, float hideTime, float duration, OnLoop changed) {
    return blink(widget, 1, {showTime, 0, hideTime, 1, duration}, changed);
}
Tween TweenHelper::FadeOutIn(Widget& widget, float showTime, float hideTime, float duration, OnLoop shown) {
    return blink(widget, 0, {hideTime, 1, showTime, 0, duration}, shown);
}

Tween TweenHelper::FadeInOutWithColor(Widget& widget, Colour to, float showTime, float duration) {
    stopTweens(widget);
    widget.setAlpha(1);
    // The colour found at the start is the one to which each cycle returns.
    Colour rest = widget.colour();
    Tween cycle = sequence();
    cycle.wait(showTime).append(colourTo(widget, to, duration).ease(Ease::Linear));
    cycle.wait(showTime).append(colourTo(widget, rest, duration).ease(Ease::Linear));
    return cycle.loops(-1).id(&widget).target(widget.object());
}

void TweenHelper::FadeInOutWithSprites(const std::vector<Widget*>& first, const std::vector<Widget*>& second,
                                       float showTime, float duration) {
    // Both groups keep the same times with opposite fades: while the first goes from 1 to 0.01,
    // the second goes from 0 to 1.
    for (auto* widget : first)
        blink(*widget, 1, {showTime, 0.01f, showTime, 1, duration, Ease::InCubic, Ease::OutCubic});
    for (auto* widget : second) blink(*widget, 0, {showTime, 1, showTime, 0, duration, Ease::OutCubic, Ease::InCubic});
}

namespace {
FXLManager* playAt(std::string_view effectName, glm::vec3 place, int order) {
    auto* effect = FXLManager::playGFX(effectName, &UIRoot::GetInstance().object());
    if (!effect) return nullptr;
    effect->setSortingOrder(order);
    effect->object().setWorldPosition(place);
    return effect;
}

// Above the popup on which a gift's flight begins, and below whatever opens next, such as a new hero's page. The
// request's overlay is no such popup, nor is one that is leaving.
int orderOfFlight() {
    // Without a fitting popup the order is 9. A normal popup whose panel has 20 raises it to 21,
    // and the highest one counts.
    int order = 9;
    for (auto& popup : PopupZManager::GetInstance().popupControllers)
        if (popup && popup->popStatus() == PopupState::NORMAL && popup->popupName != PopupName::POPUP_LOADING)
            order = std::max(order, popup->basePanel()->sortingOrder() + 1);
    return order;
}
} // namespace

Tween TweenHelper::slideIn(Object& object, float from, float duration) {
    auto place = object.position();
    // Put aside at once, with the old place as the goal: at x = 100 and from = 300, the object
    // starts at 400 and moves back to 100.
    object.setPosition(place + glm::vec3(from, 0, 0));
    return moveTo(object, place, duration);
}

Tween TweenHelper::GFXFlyAndBurst(glm::vec3 from, glm::vec3 to) {
    // Settled at the start, so that the burst gets the spark's order even if popups open or close
    // during the flight.
    int order = orderOfFlight();
    // May be null when the effect can't be played. The tween still runs its time, and the burst is
    // still tried.
    Ref<FXLManager> spark = playAt("GFX0220", from, order);
    return Tween(0.8f, {},
                 [=](float part) {
                     if (spark) spark->object().setWorldPosition(from + (to - from) * part);
                 })
        .onEnd([=] {
            if (spark) spark->despawnFX();
            playAt("GFX0221", to, order);
        });
}

Tween TweenHelper::claimRewardEffect(const RewardTargets& targets, const Reward& reward, const RewardFlight& flight,
                                     std::function<void()> onTweenComplete) {
    struct Kind {
        std::string_view key;
        glm::vec3 from, to;
        bool onBotBar;
    };
    const Kind kinds[] = {{Reward::kCoin, flight.coinFrom, targets.coin, false},
                          {Reward::kExp, flight.expFrom, targets.exp, false},
                          {Reward::kCredit, flight.giftFrom, targets.credit, false},
                          {Reward::kEnergy, flight.giftFrom, targets.energy, false},
                          {Reward::kPower, flight.giftFrom, targets.power, false},
                          {Reward::kHero, flight.giftFrom, targets.heroes, true},
                          {Reward::kMergeHero, flight.giftFrom, targets.heroes, true},
                          {Reward::kHeroLimit, flight.giftFrom, targets.heroes, true},
                          {Reward::kFriendLimit, flight.giftFrom, targets.friends, true},
                          {Reward::kItem, flight.giftFrom, targets.backpack, true}};
    Tween all = sequence();
    for (auto& [key, amount] : reward.rewardDict) {
        auto kind = std::ranges::find(kinds, std::string_view(key), &Kind::key);
        // A reward without a row above gets no flight, and those of the bottom bar are left out if
        // skipBotBar is set.
        if (kind == std::end(kinds) || (kind->onBotBar && flight.skipBotBar)) continue;
        // Inserted at 0, so that the flights run side by side and not one after another.
        all.insert(0, GFXFlyAndBurst(kind->from, flight.destination.value_or(kind->to)));
    }
    // Appended behind the flights, so it waits for them; without flights the sequence holds
    // nothing else.
    if (onTweenComplete) all.append(std::move(onTweenComplete));
    return all;
}
