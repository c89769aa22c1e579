/*
 * Keeps the lobby's top bar in step with the User record. A change of the record, or the bar being
 * enabled, goes through follow() to updateTopBar(), which draws the numbers and starts the energy
 * countdown; the countdown writes refilled energy and power back into the same record. The back
 * button runs an action lent to it by whoever enables it.
 */
#include "game/features/lobby/TopBarController.h"

#include "engine/text/TextStore.h"
#include "engine/ui/Panel.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoWatch.h"
#include "game/core/NumberText.h"
#include "game/core/Texts.h"
#include "game/features/lobby/WebAddresses.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/Energy.h"
#include "game/model/LocalSettingData.h"
#include "game/ui/PopupZManager.h"

#include <fmt/format.h>

COMPONENT(TopBarController)

namespace {
// 30 of 120 gives 0.25. A whole of 0 gives a full bar instead of a division by zero.
float share(int part, int whole) { // after the last level there is nothing left to reach
    return whole > 0 ? static_cast<float>(part) / static_cast<float>(whole) : 1;
}
} // namespace

void TopBarController::onCreated() {
    auto& hub = LobbySceneController::GetInstance();
    bool tasks = hub.isFeatureUnlocked("daily_mission");
    if (!tasks) missionBtn->setTouchable(false);
    missionLockSprite->setActive(!tasks);
    noticeBtnContainer->setActive(!bulletinAddress().empty());
    setBackBtnEnabled(false, {});
    // The record handed in is ignored, as updateTopBar() reads the current one itself.
    InfoController::GetInstance().watch<User>(this, [this](const User&) { follow(); });
}

void TopBarController::follow() {
    // The hold stops only this automatic path; a direct call of updateTopBar() still draws.
    if (!LobbySceneController::GetInstance().countersHeld()) updateTopBar();
}

void TopBarController::updateTopBar() {
    auto user = InfoController::GetInstance().getInstanceInfo<User>();
    if (!user) return;
    setUserLevel(user->level, false);
    setUserExpBarValue(share(user->exp, user->level_up_exp));
    creditLabel->setText(grouped(user->credit));
    setUserCoin(user->coin);
    showEnergy(user->energy, user->max_energy);
    // The name keeps it to one countdown, however often the bar is redrawn. An inactive bar starts
    // none and gets its chance in onEnabled().
    if (active() && !runsRoutine("energy")) start(countEnergy(), "energy");
}

void TopBarController::setUserCoin(int coins) {
    coinsLabel->setText(grouped(std::max(0, coins)));
}
void TopBarController::setUserLevel(int level, bool withGFX) {
    // showLevelSoon() comes back here after 0.1 seconds and must pass false, or the two would call
    // each other for ever.
    if (withGFX) {
        start(showLevelSoon(level));
        return;
    }
    userNameLabel->setText(fmt::format("{} {}", levelText(level), User::current()->name));
}
Routine TopBarController::showLevelSoon(int level) {
    co_await seconds(0.1f);
    setUserLevel(level, false);
}

void TopBarController::showEnergy(int energy, int most) {
    energyBar->setValue(share(energy, most));
    energyValueLabel->setText(fmt::format("{} / {}", energy, most));
}

Routine TopBarController::countEnergy() {
    for (;;) {
        // Fetched anew each round, since the record may have been replaced during the pause, not
        // least by this loop.
        auto user = User::current();
        auto& settings = *LocalSettingData::current();
        std::int64_t now = DateTimeHelper::getCurrentTimeStamp();
        auto energy = refilledEnergy(*user, settings, now), power = refilledPower(*user, settings, now);
        // 125 seconds left read 2:05.
        energyTimeLabel->setText(fmt::format("{}:{:02}", energy.remaining / 60, energy.remaining % 60));
        // Writes only when an amount has changed, not on each round. The refill times go along
        // with the amounts, so that the next round counts on from there.
        if (energy.energy != user->energy || power.energy != user->power) {
            User changed = *user;
            changed.energy = energy.energy;
            changed.energy_refill_ts = energy.energy_refill_ts;
            changed.power = power.energy;
            changed.power_refill_ts = power.energy_refill_ts;
            InfoController::GetInstance().setInstanceInfo(std::move(changed));
        }
        // One loop serves both, so full energy alone doesn't end it while power is still short.
        if (energy.energy >= user->max_energy && power.energy >= user->max_power) co_return;
        co_await seconds(0.5f);
    }
}

void TopBarController::setBackBtnEnabled(bool enabled, std::function<void()> back) {
    backBtn->object().setActive(enabled);
    // Hiding the button also drops its action, and with it whatever the function had captured.
    _back = enabled ? std::move(back) : nullptr;
}
void TopBarController::onBackBtnClick() {
    // Calls a copy, because the action may itself replace _back while it runs.
    if (auto back = _back) back();
}
void TopBarController::onLockedMissionBtnClick() {
    LobbySceneController::GetInstance().showFeatureLockedPopup("daily_mission");
}
void TopBarController::onNoticeBtnClick() {
    LobbySceneController::GetInstance().showWebView(bulletinAddress());
}
void TopBarController::onOptionBtnClick() {
    PopupZManager::ShowOnce(PopupZManager::Create<PopupBaseControllerV2>("OptionPopup"));
}

// A call with false has to be followed by one with true, or the bar stays displaced and its
// buttons hidden.
void TopBarController::moveToHeroOptionPopup(bool reset) {
    object().setPosition({reset ? 0 : 50000, 0, 0});
    constexpr int amongScreens = 200, behindPopup = 9950; // and before the popup's land
    auto& panel = *object().component<Panel>();
    panel.setDepth(reset ? amongScreens : behindPopup);
    panel.setSortingOrder(reset ? 0 : 10);
    btnContainer->setActive(reset);
    // Comes back only if an action is still set.
    backBtn->object().setActive(reset && _back);
}

// Positions as of this call; ask again once the bar has moved.
void TopBarController::addTargets(RewardTargets& targets) const {
    targets.coin = coinPt->worldPosition();
    targets.credit = creditPt->worldPosition();
    targets.energy = staPt->worldPosition();
    targets.exp = expPt->worldPosition();
    targets.power = powerPt->worldPosition();
}
