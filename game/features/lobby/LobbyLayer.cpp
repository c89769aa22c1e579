/*
 * Drives the home: what is visible there, what follows the clock, and the chain of pages and
 * offers after the player arrives. Show() starts the event request and the check made every
 * second; OnShowDone() starts welcome(), which takes its steps one after another and waits for
 * each. What has been shown is kept in a service of the world and not in the layer, so a later
 * home doesn't repeat it until forgetShown() clears it.
 */
#include "game/features/lobby/LobbyLayer.h"

#include "engine/anim/Tween.h"
#include "engine/device/Reporting.h"
#include "engine/device/System.h"
#include "game/core/InfoController.h"
#include "game/features/events/EventRecords.h"
#include "game/features/lobby/Tutorial.h"
#include "game/features/lobby/WebAddresses.h"
#include "game/features/missions/UI_SpecialMissionTimer.h"
#include "game/features/shop/LevelUpPackageZManager.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/DailyRecords.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Promotion.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/purchases/SpecialOfferZManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/SoundZManager.h"

COMPONENT(LobbyLayer)
LOBBY_SCREEN(LobbyLayer, {.backKey = BackKey::Nothing, .backButton = false})

namespace {
// What the home has shown since the launch
struct ShownOnAppStart {
    bool promotions = false, specialOffer = false;
    std::vector<std::string> pagesLeft; // addresses; the last one comes first
};

std::vector<std::string> promotionPages() {
    auto promotions = InfoController::GetInstance().getInstanceInfo<PromotionList>();
    if (!promotions) return {};
    // A copy, so that filtering and sorting leave the shared list alone.
    auto sorted = *promotions;
    std::erase_if(sorted, [](auto& promotion) {
        return promotion->type != Promotion::PromotionType::Website || !promotion->eventValid() ||
               promotion->url().empty();
    });
    // Ascending, while showPromotions() takes from the end: of the orders 1, 5 and 9, the page
    // with 9 is shown first.
    std::ranges::sort(sorted, {}, [](auto& promotion) { return promotion->order; });
    std::vector<std::string> pages;
    for (auto& promotion : sorted) pages.push_back(promotion->url());
    return pages;
}
} // namespace

void LobbyLayer::forgetShown() {
    World::current().service<ShownOnAppStart>() = {};
    LevelUpPackageZManager::GetInstance().forget();
}

void LobbyLayer::onCreated() {
    LobbyScreen::onCreated();
    auto settings = LocalSettingData::current();
    shopBanner->setActive(settings->toggleShopBanner);
    // Hidden without an address, since onBoardClick() passes the address on unchecked.
    boardBtn->setActive(!bulletinAddress().empty());
    auto bonus = InfoController::GetInstance().getInstanceInfo<UserSpecialDailyBonusInfo>();
    newbieRewardContainer->setActive(bonus && !bonus->url.empty());
    // welcome() leaves the offer out while the tutorial is unfinished, so its completion has to
    // bring it. The flag in showSpecialOffer() keeps the two from showing it twice.
    Tutorial::GetInstance().onTutorialCompleted.add(this, [this] { start(showSpecialOffer()); });
}

void LobbyLayer::showGem(bool on) {
    gemTexture->setActive(on);
    challengePortal->setActive(!on);
}

Routine LobbyLayer::followTime() { // buffs end and giants come while he looks
    auto settings = LocalSettingData::current();
    // A missing setting counts as off. It is read once for each run of the routine, unlike the
    // themes and buffs below.
    bool mayMeetGiants = settings->toggleSpecialEvent && settings->toggleSpecialEvent->value == "1";
    // The wait stands in the loop's step, so the first check happens at once and not after a
    // second.
    for (;; co_await seconds(1)) {
        specialEventLabelContainer->setActive(mayMeetGiants && worldBossTheme() != -1);
        auto user = User::current();
        buffD1->setActive(user->hasBuff(RewardBuff::D1_REWARD_BUFF));
        buffD3->setActive(user->hasBuff(RewardBuff::D3_REWARD_BUFF));
    }
}

void LobbyLayer::Show() {
    LobbyScreen::Show();
    if (auto* special = object().componentBelow<UI_SpecialMissionTimer>()) {
        special->OnShow = [this] { showGem(false); };
        special->OnHide = [this] { showGem(true); };
        // The callbacks tell only of changes from now on, so the present state is applied by hand.
        showGem(!special->isActive());
    }
    if (!SoundZManager::GetInstance().checkIfBGMIsPlaying("#bgm_2")) SoundZManager::PlayBGM("#bgm_2");
    // The exchange returns the old value, so the greeting sounds at the first Show() of this layer
    // only.
    if (!std::exchange(_welcomed, true)) SoundZManager::Play("#sfx_1010");
    start(checkEvents());
    start(followTime(), "time");
}
Routine LobbyLayer::checkEvents() { // if he can't hear of them here, their screen asks again and tells him why
    // Locked until the answer is in, so it can't be tapped while nobody knows whether there are
    // events.
    eventButton->setTouchable(false);
    auto request = ActionGetEventList();
    request.showLoading = false;
    auto events = co_await ServerConnection::GetInstance().ask(std::move(request), IfRefused::HandBack);
    // Only an answer without a single valid event keeps the button locked. A refused request gives
    // no list and goes on to unlock it.
    if (events && std::ranges::none_of(*events, &UserEventData::IsValid)) co_return;
    eventButton->setTouchable(true);
    co_await scaleTo(eventButton->object(), 1.2f, 0.15f);
    co_await scaleTo(eventButton->object(), 1, 0.6f).ease(Ease::OutElastic);
}
void LobbyLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    start(welcome(), "welcome");
}

Routine LobbyLayer::askToQuit() {
    if (co_await GeneralPopupController::Ask("[[popup_quit]]") == PopupButton::RIGHT) System::GetInstance().quit();
}

// --- What the player is shown once he stands at home

Routine LobbyLayer::welcome() {
    // Another screen or popup may still be open on arrival, and the pages must not come on top of
    // it.
    co_await until(nothingOpen);
    auto tutorial = Tuto_Data::current();
    if (!tutorial->IsFinishedTutor(Tuto_Step::Finished_DAILY_REWARD)) co_return;
    if (LocalSettingData::current()->toggleNewsBoard) co_await showPromotions();
    // The player may have gone elsewhere from one of the pages; the rest then waits for another
    // visit.
    if (leaves()) co_return;
    auto& hub = LobbySceneController::GetInstance();
    // The dialogs have to be queued before the hub runs what is pending, or they would miss this
    // round.
    hub.queueUnlockDialogs();
    co_await hub.startPendingCoroutines();
    // Waited for again, as the hub's routines may have left something open.
    co_await until(nothingOpen);
    if (tutorial->IsFinishedAllTutor()) co_await showSpecialOffer();
    co_await LevelUpPackageZManager::GetInstance().checkOnce();
}

Routine LobbyLayer::showSpecialOffer() {
    // The flag is set before the wait, so a second caller that comes while the popup is up finds
    // it taken.
    if (!std::exchange(world().service<ShownOnAppStart>().specialOffer, true))
        co_await SpecialOfferZManager::GetInstance().showSpecialOfferPopupCoroutine(SpecialOfferType::Login);
}

Routine LobbyLayer::showPromotions() {
    auto& shown = world().service<ShownOnAppStart>();
    auto& hub = LobbySceneController::GetInstance();
    if (!std::exchange(shown.promotions, true)) {
        shown.pagesLeft = promotionPages();
        // The news board stands in only when there are no promotion pages at all.
        if (auto news = bulletinAddress(); shown.pagesLeft.empty() && !news.empty()) co_await hub.showWebView(news);
    }
    while (!shown.pagesLeft.empty() && !leaves()) { // what he leaves unseen waits for his next visit
        auto closed = hub.showWebView(shown.pagesLeft.back(), PageLinks::Lead);
        // Removed as soon as it opens and before the wait, so a visit that ends here doesn't bring
        // the same page again.
        shown.pagesLeft.pop_back();
        co_await closed;
        co_await nextFrame(); // a page may have led elsewhere
    }
}

// --- Buttons

void LobbyLayer::onLobbyShipClick() {
    MissionRoad::openMissions();
}
void LobbyLayer::onBoardClick() {
    // A tap that lands while something is open is dropped, and not reported either.
    if (!nothingOpen()) return;
    Reporting::GetInstance().event("", "Click", "News Board", 0);
    LobbySceneController::GetInstance().showWebView(bulletinAddress());
}
void LobbyLayer::onNewbieClick() {
    if (auto bonus = InfoController::GetInstance().getInstanceInfo<UserSpecialDailyBonusInfo>())
        LobbySceneController::GetInstance().showWebView(bonus->url);
}

int LobbyLayer::worldBossTheme() {
    // The first valid one in the list's order wins if several are open.
    for (auto& theme : LocalSettingData::current()->themeList)
        if (theme->missionThemeType == MissionThemeType::WorldBoss && Theme::isMissionThemeValid(*theme))
            return theme->theme_id;
    return -1;
}
void LobbyLayer::onSpecialEventClick() {
    // Looked up again, because the giants may have left since the label was last refreshed.
    if (int theme = worldBossTheme(); theme != -1) MissionRoad::openMissions(MissionThemeType::WorldBoss, theme);
}
