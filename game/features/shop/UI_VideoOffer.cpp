/*
 * Polls once a second whether an ad transaction exists for the reward ad in the lobby channel and
 * shows or hides the video part accordingly. A click runs a second routine, which asks the player,
 * shows the ad and saves the time at which it ended. The two routines share nothing but that saved
 * timestamp and AdHelper's transaction, so the poll hides the offer by itself after an ad.
 */
#include "engine/ui/TouchArea.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/shop/AdHelper.h"
#include "game/hub/LobbyPlace.h"
#include "game/model/LocalSettingData.h"
#include "game/model/TrackingHelper.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/GeneralImagePopupController.h"

// The home's offer of a video for a gift. After one it stays away for a while.
class UI_VideoOffer : public Component {
public:
    Ref<Object> videoPart;
    Ref<TouchArea> button;
    FIELDS(UI_VideoOffer, NoFields, videoPart, button)

protected:
    void onCreated() override {
        videoPart->setActive(false);
        button->clicks.add([this] { start(onGaChaClick()); });
    }
    void onEnabled() override {
        if (LocalSettingData::current()->toggleAds) start(watch());
    }

private:
    static constexpr std::string_view seenKey = "lastViewAdTs";
    static std::string id() { return std::string(AdHelper::AD_ID_REWARD); }
    static std::string channel() { return std::string(AdHelper::AD_CHANNEL_LOBBY); }

    Routine watch() {
        auto& ads = AdHelper::GetInstance();
        // Started on World and not on this component, so the request doesn't hang on the widget. A
        // transaction that is already there is used again.
        if (!ads.hasTransaction(id(), channel())) World::current().start(ads.requestNewTransaction(id(), channel()));
        for (;; co_await unscaledSeconds(1)) {
            auto seen = UserDefaultZManager::GetInstance().Load<std::int64_t>(seenKey, FileType::UserDefault);
            // With a last view at 1000 and a pacing time of 300, the part can show from 1300 on,
            // and then only while a transaction exists.
            videoPart->setActive(ads.hasTransaction(id(), channel()) &&
                                 DateTimeHelper::getCurrentTimeStamp() >=
                                     seen + LocalSettingData::current()->adPacingTime);
        }
    }

    Routine onGaChaClick() {
        auto track = [](std::string_view tag) { TrackingHelper::trackClick("advertisement", tag); };
        track("advertisement_1_lobby_popup_open");
        auto answer =
            co_await GeneralPopupController::Ask("[[popup_video_confirmation]]", "[[popup_video_reward_title]]");
        if (answer != PopupButton::RIGHT) co_return track("advertisement_1_lobby_popup_cancel");
        track("advertisement_1_lobby_popup_ok");
        auto& ads = AdHelper::GetInstance();
        auto* offered = ads.getTransaction(id(), channel());
        // The reward is copied before the ad runs, so the popup afterwards doesn't depend on the
        // transaction still being there.
        Reward reward = offered ? offered->reward : Reward();
        auto end = RewardedVideo::End::None;
        co_await ads.showAd(id(), channel(), end);
        // Without an end no time is saved, and the offer may show again at the next poll. Every
        // other end starts the pacing time and counts as a view, but only Finished brings up the
        // reward.
        if (end == RewardedVideo::End::None) co_return;
        UserDefaultZManager::GetInstance().Save(DateTimeHelper::getCurrentTimeStamp(), seenKey, FileType::UserDefault);
        auto& offers = SpecialOfferZManager::GetInstance();
        offers.updateStats("dailyVideoViewCount");
        if (end == RewardedVideo::End::Finished)
            co_await GeneralImagePopupController::Show(reward, "[[popup_video_reward_title]]");
        offers.show(SpecialOfferType::VideoView);
    }
};
COMPONENT(UI_VideoOffer)
LOBBY_WIDGET(video, UI_VideoOffer)
