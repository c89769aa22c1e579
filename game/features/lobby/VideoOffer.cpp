/*
 * Offers a rewarded video in the lobby. wait() hides the offer and checks once a second until an
 * ad is due and at hand, then show() brings it up with its two looping animations. A click runs
 * offer(), which asks the player, plays the ad, stores the time and starts wait() again, so the
 * stored time links one round to the next. The mascot runs beside this and looks only at the mail
 * notice.
 */
#include "game/features/lobby/VideoOffer.h"

#include "engine/anim/Tween.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/shop/AdHelper.h"
#include "game/model/LocalSettingData.h"
#include "game/model/TrackingHelper.h"
#include "game/net/Notice.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/GeneralImagePopupController.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/SoundZManager.h"

COMPONENT(VideoOffer)

namespace {
constexpr auto lastView = "lastViewAdTs";

bool isReady() {
    auto settings = LocalSettingData::current();
    auto last = UserDefaultZManager::GetInstance().Load<std::int64_t>(lastView, FileType::UserDefault);
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // With a pacing of 600 and a last view at 1000, it is due from 1600 on. Without the second
    // test, a clock set back would hide the offer until it had caught up.
    bool due = now >= last + settings->adPacingTime || now < last; // the device's clock was ahead
    return settings->toggleAds && due &&
           AdHelper::GetInstance().hasTransaction(AdHelper::AD_ID_REWARD, AdHelper::AD_CHANNEL_LOBBY);
}
} // namespace

void VideoOffer::show(bool on) {
    gachaGO->setActive(on);
    // Stopped when turning on as well, so that both loops begin afresh and never run twice.
    for (auto* move : {"bubble", "gift"}) stopRoutine(move);
    if (!on) return;
    start(playVideoBubble(), "bubble");
    start(scalingRewardGift(), "gift");
}

Routine VideoOffer::wait() {
    show(false);
    while (!isReady()) co_await seconds(1);
    show(true);
}

Routine VideoOffer::playVideoBubble() { // the button beneath it stays
    videoBubble->setScale(0);
    // A round takes 7.6 seconds: 0.3 to grow, 3 in view, 0.3 to shrink and 4 out of sight.
    for (;;) {
        co_await scaleTo(*videoBubble, 1, 0.3f);
        co_await seconds(3);
        co_await scaleTo(*videoBubble, 0, 0.3f);
        co_await seconds(4);
    }
}
Routine VideoOffer::scalingRewardGift() {
    rewardGiftObj->setScale(1.2f);
    for (;;) {
        co_await scaleTo(*rewardGiftObj, 1.5f, 0.8f).ease(Ease::OutElastic);
        co_await scaleTo(*rewardGiftObj, 1.2f, 0.2f);
        co_await seconds(0.1f);
    }
}

Routine VideoOffer::playMascot() {
    for (bool told = false;;) {
        auto notice = InfoController::GetInstance().getInstanceInfo<Notice>();
        bool mail = notice && notice->messageAvailable;
        // The flag changes only when there is mail, and the sound plays once in the life of this
        // routine, even if the mail goes and new mail comes.
        if (mail && !std::exchange(told, true)) SoundZManager::Play("#sfx_1003");
        gachaAnimator->setAnimation(mail ? "idle01C" : "idle01B", true);
        co_await seconds(2);
        gachaAnimator->setAnimation("idle00", true);
        co_await seconds(4);
    }
}

void VideoOffer::onGaChaClick() {
    // Clicks are dropped while an earlier one still has its question, video or gift open.
    if (!runsRoutine("offer")) start(offer(), "offer");
}

Routine VideoOffer::offer() {
    constexpr std::string_view category = "advertisement";
    TrackingHelper::trackClick(category, "advertisement_1_lobby_popup_open");
    auto answer = co_await GeneralPopupController::Ask("[[popup_video_confirmation]]", "[[popup_video_reward_title]]");
    bool watches = answer == PopupButton::RIGHT;
    TrackingHelper::trackClick(category,
                               watches ? "advertisement_1_lobby_popup_ok" : "advertisement_1_lobby_popup_cancel");
    if (!watches) co_return;
    auto& ads = AdHelper::GetInstance();
    Reward reward;
    // Copied before the video, so that the popup afterwards doesn't depend on the transaction
    // still being there.
    if (auto* transaction = ads.getTransaction(AdHelper::AD_ID_REWARD, AdHelper::AD_CHANNEL_LOBBY))
        reward = transaction->reward;
    auto end = co_await ads.showAd(std::string(AdHelper::AD_ID_REWARD), std::string(AdHelper::AD_CHANNEL_LOBBY));
    // These two ends save no time, so the offer stays up and can be tapped again.
    if (end == RewardedVideo::End::None || end == RewardedVideo::End::Started) co_return;

    // A failed one counts as seen.
    UserDefaultZManager::GetInstance().Save(DateTimeHelper::getCurrentTimeStamp(), lastView, FileType::UserDefault);
    // Has to follow the saving, since isReady() reads that time and could otherwise bring the
    // offer straight back.
    start(wait(), "wait");
    auto& offers = SpecialOfferZManager::GetInstance();
    offers.updateStats("dailyVideoViewCount");
    // Only a finished video leads to the gift; the count above and the special offer below follow
    // the other ends too.
    if (end == RewardedVideo::End::Finished)
        co_await GeneralImagePopupController::Show(reward, "[[popup_video_reward_title]]",
                                                   "[[popup_video_reward_content]]");
    offers.show(SpecialOfferType::VideoView);
}
