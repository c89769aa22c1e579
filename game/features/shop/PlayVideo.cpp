/*
 * Offers and plays a film of the player's own heroes in place of a video from a network. The first
 * initialise notes the time, and a request is answered with an offer once enough seconds have gone
 * by since then. show opens a popup and turns its answer into the end of the video. In the popup
 * two routines run side by side: one loops through the heroes and their moves, the other counts
 * down and then presses CENTER.
 */
#include "game/features/shop/PlayVideo.h"

#include "engine/text/TextStore.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/model/User.h"
#include "game/model/UserHeroList.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SpineLoader.h"

namespace {
// A popup, so that it lies above the overlay of whoever waits for its end. CENTER: it was seen to its end.
class PlayVideoPopup : public PopupBaseControllerV2 {
public:
    Ref<SpineLoader> hero;
    Ref<SkeletonAnimation> enemy;
    Ref<Object> hits; // where they land
    Ref<Label> nameLabel, timeLabel;
    Ref<ProgressBar> progress;
    FIELDS(PlayVideoPopup, PopupBaseControllerV2, hero, enemy, hits, nameLabel, timeLabel, progress)

protected:
    void showPopUp() override {
        start(play());
        start(countDown());
    }

private:
    Routine countDown() {
        // With a length of 15 the label goes from 15 down to 1 while the bar goes from 0 to 14/15.
        for (int second = 0; second < PlayVideo::length; ++second) {
            timeLabel->setText(std::to_string(PlayVideo::length - second));
            progress->setValue(static_cast<float>(second) / PlayVideo::length);
            co_await seconds(1);
        }
        // The press waits until the popup has reached its normal state.
        co_await until([this] { return popStatus() == PopupState::NORMAL; });
        press(PopupButton::CENTER);
    }

    static std::vector<UserHeroPtr> cast() { // his team first
        std::vector<UserHeroPtr> heroes;
        if (auto team = User::current()->getDefaultUserHeroTeam())
            for (auto roll : UserHeroTeam::ownRolls)
                if (auto member = team->teamHeroDict.find(roll); member != team->teamHeroDict.end())
                    heroes.push_back(member->second);
        // Without a default team, or with no member in it, all owned heroes take part.
        if (heroes.empty())
            for (auto& owned : *UserHeroList::current()) heroes.push_back(owned);
        // play dereferences both pointers without a check, so entries lacking either must go here.
        std::erase_if(heroes, [](auto& owned) { return !owned || !owned->heroData; });
        return heroes;
    }
    Routine play() {
        auto heroes = cast();
        // Without heroes the loop doesn't run, and countDown alone ends the film. With three
        // heroes, scene 3 is the first one's again.
        for (std::size_t scene = 0; !heroes.empty(); ++scene) {
            auto& data = *heroes[scene % heroes.size()]->heroData;
            nameLabel->setText(localised(data.name));
            if (auto* figure = hero->Load("#" + data.asset_key + "-spine"))
                for (auto* deed : {"attack00", "attack01", "win00"}) co_await perform(*figure, deed, data);
            // This wait also keeps the endless loop from spinning within one frame when no figure
            // loads or none of the animations exists.
            co_await seconds(0.2f);
        }
    }
    Routine perform(SkeletonAnimation& figure, std::string_view deed, const HeroData& data) {
        auto entry = figure.setAnimation(deed, false);
        if (!entry) co_return;
        // The element is copied into the handler, which runs later, at the "hit" events of the
        // animation.
        entry->events.add(this, [this, type = data.real_element.type](const std::string& event) {
            if (event != "hit") return;
            enemy->setAnimation("damage00", false);
            enemy->queueAnimation("idle00", true, 0);
            auto* blow = type == Element::Fire    ? "GFX0901"
                         : type == Element::Water ? "GFX0902"
                         : type == Element::Wood  ? "GFX0903"
                                                  : "GFX0904";
            FXLManager::playGFX(blow, hits);
        });
        co_await until([entry] { return entry->ended; });
    }
};
COMPONENT(PlayVideoPopup)
} // namespace

void PlayVideo::initialise(const Viewer&) {
    // A repeated call keeps the first start, so the wait doesn't begin anew.
    if (!_started) _started = World::current().clock.unscaled();
}
bool PlayVideo::ready() const {
    // Started at 100, it is ready from 110 on; before initialise it is never ready.
    return _started && World::current().clock.unscaled() >= *_started + startTime;
}
Returning<RewardedVideo::Offer> PlayVideo::request(std::map<std::string, std::string>) {
    co_await nextFrame();
    co_return ready() ? Offer::Available : Offer::NotAvailable;
}
Returning<RewardedVideo::End> PlayVideo::show() {
    auto& film = PopupZManager::Create<PlayVideoPopup>("PlayVideoPopup");
    co_return co_await PopupZManager::ShowOnce(film) == PopupButton::CENTER ? End::Finished : End::Skipped;
}
