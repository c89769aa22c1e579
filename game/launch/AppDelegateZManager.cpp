/*
 * Reacts when the player leaves the game and returns, through listeners that the constructor adds
 * to the world and the social login. On focus it reads the account again if updateUserInfo is set,
 * on pause it schedules reminders, and while the social login hides the game it stops the clock.
 */
#include "game/launch/AppDelegateZManager.h"

#include "engine/device/SocialLogin.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/InfoController.h"
#include "game/model/AccountRequests.h"
#include "game/model/DailyRecords.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/model/NotificationZManager.h"
#include "game/net/ServerConnection.h"

AppDelegateZManager::AppDelegateZManager() {
    World& world = World::current();
    world.focusChanged.add([this](bool focused) {
        if (focused && updateUserInfo) World::current().start(refreshAccount());
    });
    world.pauseChanged.add([](bool paused) {
        if (paused) onPause();
    });
    SocialLogin::GetInstance().gameShown.add([this, &clock = world.clock](bool shown) {
        // A second hidden signal must not overwrite the saved speed with the 0 that the first one
        // set.
        if (!shown && !_coveredSpeed) _coveredSpeed = std::exchange(clock.scale, 0); // it goes on where it was covered
        if (shown && _coveredSpeed) clock.scale = *std::exchange(_coveredSpeed, std::nullopt);
    });
}

Routine AppDelegateZManager::refreshAccount() {
    if (!co_await ServerConnection::GetInstance().ask(ActionGetUserInfo())) co_return;
    // After a failed request the flag stays set, so the next focus tries again.
    updateUserInfo = false;
    userInfoUpdated();
}

void AppDelegateZManager::onPause() {
    auto& notifications = NotificationZManager::GetInstance();
    auto now = DateTimeHelper::getCurrentTimeStamp();
    notifications.scheduleNewNotification(ReceiveType::Five_Day_Idle, now + 5 * DateTimeHelper::day, nullptr, true);

    auto bonus = InfoController::GetInstance().getInstanceInfo<UserLoginBonusInfo>();
    if (!bonus) return;
    if (auto time = bonus->nextClaimTime(); time > now)
        notifications.scheduleNewNotification(ReceiveType::Login_Bonus, time, nullptr, true);
}
