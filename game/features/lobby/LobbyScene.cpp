/*
 * Builds the frame of the lobby, sends the player to his first screen and then watches for a new
 * day. arrive() spawns the bars before anything that uses them, turns off to the download scene if
 * the tutorial has reached that point, and otherwise opens the screen that arrivalAt() picks from
 * the ended mission. It starts watchDay() last, which waits for a reload to fall due and for a
 * quiet moment, and then restarts the game.
 */
#include "game/features/lobby/LobbyScene.h"

#include "engine/device/Reporting.h"
#include "game/battle/flow/EndGameTempData.h"
#include "game/battle/view/BattleScene.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/core/UserDefaultZManager.h"
#include "game/features/lobby/Arrival.h"
#include "game/features/lobby/DailyReset.h"
#include "game/features/lobby/Tutorial.h"
#include "game/features/missions/StageBonuses.h"
#include "game/features/shop/LevelUpPackageZManager.h"
#include "game/heroes/HeroChanges.h"
#include "game/hub/LobbySceneController.h"
#include "game/launch/Launch.h"
#include "game/model/DailyRecords.h"
#include "game/model/LocalSettingData.h"
#include "game/model/NotificationZManager.h"
#include "game/model/ThemeBonus.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/purchases/PurchaseZManager.h"
#include "game/ui/GeneralPopupController.h"
#include "game/ui/LayerController.h"
#include "game/ui/Loading.h"
#include "game/ui/OpenScreens.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"

COMPONENT(LobbyScene)

namespace {
LobbySceneController& hub() {
    return LobbySceneController::GetInstance();
}

// What the player hears of while he is away
void updateNotification() {
    auto& info = InfoController::GetInstance();
    auto& notifications = NotificationZManager::GetInstance();
    auto now = DateTimeHelper::getCurrentTimeStamp();
    // Each kind is removed before it is scheduled again, so repeated visits don't pile up
    // reminders, and one that no longer applies disappears.
    notifications.removeNotification(ReceiveType::Special_Mission);
    auto special = info.getInstanceInfo<SpecialMission>();
    if (auto theme = special ? special->GetTheme(0) : nullptr)
        for (auto opening : theme->GetRecentPeriodTime_Local_List())
            notifications.scheduleNewNotification(ReceiveType::Special_Mission, opening, theme.get(), false);

    notifications.removeNotification(ReceiveType::Login_Bonus);
    // A bonus that can be claimed already needs no reminder, so only a later time is scheduled.
    if (auto bonus = info.getInstanceInfo<UserLoginBonusInfo>(); bonus && bonus->nextClaimTime() > now)
        notifications.scheduleNewNotification(ReceiveType::Login_Bonus, bonus->nextClaimTime(), nullptr, true);

    notifications.removeNotification(ReceiveType::Free_Summon);
    if (auto user = info.getInstanceInfo<User>()) {
        // The stored time plus the interval: 1000 and an interval of 86400 give 87400, which is
        // scheduled unless it has passed.
        auto free = user->hero_summon_free_ts + LocalSettingData::current()->heroSummonFreeInterval;
        if (free >= now) notifications.scheduleNewNotification(ReceiveType::Free_Summon, free, nullptr, true);
    }
}
} // namespace

// Moves the tutorial on by one phase at each arrival. FirstHeroes becomes Download and returns
// true, so arrive() leaves for the download; the next arrival turns Download into Lobby, returns
// false and stays.
bool LobbyScene::passesOnly() {
    auto tutorial = Tuto_Data::current();
    if (!tutorial->IsFinishedTutor(Tuto_Step::Finished_BATTLE)) return false;
    bool passes = tutorial->current_phase == Tuto_Phase::FirstHeroes;
    if (passes) {
        // Uses both bars, so they must have been spawned by now.
        show(false, false);
        InfoController::GetInstance().resetInstanceInfo<EndGameTempData>();
        Tuto_Data::setPhase(Tuto_Phase::Download);
    } else if (tutorial->current_phase == Tuto_Phase::Download) {
        Tuto_Data::setPhase(Tuto_Phase::Lobby);
        Reporting::GetInstance().attribute("af_tutorial_completion", {{"af_success", "true"}});
    }
    return passes;
}

Routine LobbyScene::arrive() {
    auto& info = InfoController::GetInstance();
    auto& ground = UIRoot::GetInstance().scene();
    hub().enterLobby(*this);
    LayerController::GetInstance().init();
    _fade = &PoolHelper::Spawn<Panel>(PoolType::UI, "LobbyFade", &ground);
    _darkness = &PoolHelper::Spawn<Panel>(PoolType::UI, "LobbyDarkness", &ground);
    _darkness->object().setActive(false);
    _bottom = &PoolHelper::Spawn<BotBarController>(PoolType::UI, "BotBar", &ground);
    _top = &PoolHelper::Spawn<TopBarController>(PoolType::UI, "TopBar", &ground);
    // Leaves before any screen is opened or the day's watch is started.
    if (passesOnly()) co_return Loading::LoadScene("DownloadScene");
    // Awaited before tutor_step is read below, so the arrival is chosen after the tutorial has
    // joined.
    co_await Tutorial::GetInstance().joinLobby();

    // Null on an ordinary visit; arrivalAt() is given the null as it is.
    auto ended = info.getInstanceInfo<EndGameTempData>();
    if (ended && ended->layerBtnChosen == LoseAdviceChoice::None) LevelUpPackageZManager::GetInstance().checkAgain();
    Arrival arrival = arrivalAt(ended.get(), BattleScene::GetInstance().run.get(), Tuto_Data::current()->tutor_step);
    if (arrival.featureOpens) StageBonuses::forget(); // what the last stage asked for
    // When the results come first, the reminders are left for a later arrival.
    if (arrival.screen != "MissionCompleteLayerV2") updateNotification();
    hub().open(arrival.screen, arrival.values);
    info.resetInstanceInfo<EndGameTempData>(); // the results have it; the next visit is an ordinary one
    Loading::Hide();
    PurchaseZManager::GetInstance().settle(); // what the last run couldn't finish
    start(watchDay(), "new day");
}

RewardTargets LobbyScene::rewardTargets() const {
    RewardTargets targets;
    _top->addTargets(targets);
    _bottom->addTargets(targets);
    return targets;
}

void LobbyScene::show(bool top, bool bottom) {
    _top->object().setActive(top);
    _bottom->object().setActive(bottom);
}

bool LobbyScene::pressBack() {
    // With the top bar hidden there is no action, and the false tells the caller that the press
    // wasn't used.
    auto back = _top->active() ? _top->backAction() : nullptr;
    if (back) back();
    return back != nullptr;
}

Routine LobbyScene::askToLeave() {
    if (co_await GeneralPopupController::Ask("[[common_confirm_back_homepage]]") != PopupButton::RIGHT) co_return;
    // Changes to heroes are settled first, because the restart ends this run of the game.
    co_await HeroChanges::GetInstance().settle();
    restartGame();
}

// --- A new day

Routine LobbyScene::watchDay() {
    auto& files = UserDefaultZManager::GetInstance();
    constexpr std::string_view key = "Force_Refresh_TimeStamp";
    // Fixed at entry and not moved along, so the end of this day can be noticed: entered in a day
    // that began at 82800, the reload falls due after 169200.
    auto dayStart =
        startOfDay(DateTimeHelper::getCurrentTimeStamp(), LocalSettingData::current()->timestampOffsetDailyReset);
    auto last = files.Load<std::int64_t>(key, FileType::UserDefault);
    // The first run has no stored time and takes this day's start. The assignment within the call
    // also updates last for the loop below.
    if (last == 0) files.Save(last = dayStart, key, FileType::UserDefault);
    while (!reloadIsDue(DateTimeHelper::getCurrentTimeStamp(), dayStart, last)) co_await seconds(1);
    auto& changes = HeroChanges::GetInstance();
    // Waiting for a quiet moment can take long, and heroes may be changed meanwhile. It goes round
    // again until nothing is pending once the lobby is quiet.
    do {
        if (changes.pending()) co_await changes.settle();
        // The daily reward and the mission's results are named on their own, so the reload doesn't
        // cut them off.
        co_await until([] {
            return nothingOpen() && hub().mayLeave() && !hub().isOpen("DrawDailyRewardLayer") &&
                   !hub().isOpen("MissionCompleteLayerV2");
        });
    } while (changes.pending()); // he goes on until he is told
    logInfo("Client Force Refresh");
    auto answer = GeneralPopupController::Tell("[[popup_force_refresh]]");
    // Switched off only after Tell() has been called, so that this message itself still gets
    // through.
    PopupZManager::GetInstance().ENABLE_POPUP = false; // nothing covers it
    co_await answer;
    // Stored before the restart, or the next run would find its day later than the last reload and
    // start over again. A reload at 169300 lies after the new day's start of 169200, so it isn't
    // due twice.
    files.Save(DateTimeHelper::getCurrentTimeStamp(), key, FileType::UserDefault);
    restartGame();
}
