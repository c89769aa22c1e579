/*
 * Carries a summon from the tap to the reveal: checks of the banner, the room for heroes and the
 * price, then the question, the server request and the reveal layer. The work runs as named
 * routines of the world, and those names keep a second summon or a second message about an ended
 * banner from starting beside the first. A check that fails ends the routine before anything is
 * sent.
 */
#include "game/features/summon/Summon.h"

#include "engine/text/TextStore.h"
#include "game/features/summon/GachaLayer.h"
#include "game/features/summon/HeroSummonLayer.h"
#include "game/features/summon/HeroSummonPopupController.h"
#include "game/heroes/HeroLimitPopupController.h"
#include "game/model/HeroCollection.h"
#include "game/model/HeroRequests.h"
#include "game/model/MissionRequests.h"
#include "game/model/NotificationZManager.h"
#include "game/model/Tuto_Data.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/ShopManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"

namespace {
using Kind = SummonPrice::Kind;

// Schedules nothing when the free summon is already open, that is when its time isn't later than
// now.
void callForNextFree() {
    auto purse = SummonPrice::Purse::current();
    if (purse.freeFrom <= purse.now) return;
    NotificationZManager::GetInstance().scheduleNewNotification(ReceiveType::Free_Summon, purse.freeFrom, nullptr,
                                                                true);
}

// True only between two steps of the tutorial: the battle is finished, the first draw isn't yet.
bool isFirstDraw() {
    auto tutorial = Tuto_Data::current();
    return tutorial->IsFinishedTutor(Tuto_Step::Finished_BATTLE) &&
           !tutorial->IsFinishedTutor(Tuto_Step::Finished_FIRST_DRAW);
}

Routine endOfBanner() {
    // Looked up again on each use, because the screen may have gone while the message stood open.
    auto screen = [] { return LayerController::GetInstance().GetLayer<HeroSummonLayer>(); };
    if (screen()) screen()->forgetEnded();
    co_await GeneralPopupController::Tell("[[popup_special_summon_timeout]]");
    if (screen() && screen()->active()) screen()->updateTabs();
}

// Whoever summons again from a reveal waits there in the dark. Without heroes he finds the banners.
void leaveReveal() {
    if (auto* reveal = dynamic_cast<GachaLayer*>(LayerController::GetInstance().getCurrentLayer()))
        reveal->onBackClick();
}

Routine summon(Banner banner, bool eleven, AskFirst askFirst) {
    if (!banner->eventValid()) {
        // The message runs as a routine of its own, so this one ends without waiting for it.
        tellThatItEnded();
        co_return;
    }
    if (HeroLimitPopupController::isFull()) {
        co_await HeroLimitPopupController::Ask();
        co_return;
    }
    auto price = SummonPrice::of(*banner, eleven);
    if (price.kind == Kind::None) co_return;
    // Free summons and tickets go through without a question, whatever askFirst says.
    if (askFirst == AskFirst::Yes && (price.kind == Kind::Credit || price.kind == Kind::Items)) {
        if (co_await HeroSummonPopupController::Ask(price, eleven) != PopupButton::RIGHT) co_return;
        // The banner can run out while the question stands open, so it is checked a second time.
        if (!banner->eventValid()) {
            tellThatItEnded();
            co_return;
        }
    }
    if (price.kind == Kind::Credit && !ShopManager::GetInstance().checkUserCredit(price.amount)) co_return;
    if (!price.price().affordable()) co_return;

    // Fetched before the request goes out; afterwards the new heroes might already be counted in
    // it.
    auto collection = HeroCollectionHelper::GetCollectionList();
    auto heroes = co_await ServerConnection::GetInstance().ask(
        ActionHeroSummon(banner->hero_summon_id, eleven ? 10 : 0, price.kind == Kind::Free, price.kind == Kind::Ticket,
                         price.price().items));
    if (!heroes) co_return leaveReveal();
    // Shared between this routine and the callback below, so the lock holds until both have let go
    // of it, even though the routine ends first.
    auto untilShown = std::make_shared<InputLock>(); // nobody leaves for elsewhere meanwhile
    callForNextFree();
    GachaLayer::GachaLayerInfo info;
    // Has to be settled before the tutorial step is sent, which may end the first draw. An eleven
    // during the first draw is still revealed as One.
    info.type = eleven && !isFirstDraw() ? GachaLayer::GaChaType::Ten : GachaLayer::GaChaType::One;
    info.summonPromo = banner;
    info.collection = std::move(collection);
    if (isFirstDraw()) { // a step of the tutorial; the heroes come whether or not the server has heard of it
        auto step = ActionUpdateTutorialStep(Tuto_Step::Finished_FIRST_DRAW);
        step.showLoading = true;
        co_await ServerConnection::GetInstance().send(step);
    }
    if (heroes->empty()) co_return leaveReveal();
    info.summonedHeroList = std::move(*heroes);
    auto& layers = LayerController::GetInstance();
    // The layer is looked at when the callback runs, not now, as it may change until then. A
    // reveal that is already up gets replaced, so that reveals don't pile up.
    layers.whenIdle([&layers, info = std::move(info), untilShown] {
        bool again = dynamic_cast<GachaLayer*>(layers.getCurrentLayer());
        again ? layers.replaceLayer("GachaLayer", info) : layers.addLayer("GachaLayer", info);
    });
}
} // namespace

// As summon() finds it, who then neither tells nor asks anything
bool canSummonAtOnce(const SummonPromoData& banner, bool eleven) {
    auto price = SummonPrice::of(banner, eleven);
    return banner.eventValid() && !HeroLimitPopupController::isFull() && price.kind != Kind::None &&
           price.price().affordable();
}

void summonHeroes(Banner banner, bool eleven, AskFirst askFirst) {
    auto& world = World::current();
    // A null banner stops here, which lets summon() use it unchecked. A call during a running
    // summon is dropped, not queued.
    if (banner && !world.runsRoutine("summon")) world.start(summon(std::move(banner), eleven, askFirst), "summon");
}

void tellThatItEnded() {
    auto& world = World::current();
    if (!world.runsRoutine("banner ended")) world.start(endOfBanner(), "banner ended");
}
