#include "game/launch/AppDelegateZManager.h"

#include "engine/device/WebPage.h"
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
}

Routine AppDelegateZManager::refreshAccount() {
    if (!co_await ServerConnection::GetInstance().ask(ActionGetUserInfo())) co_return;
    updateUserInfo = false;
    userInfoUpdated();
}

void AppDelegateZManager::onPause() {
    WebPage::GetInstance().wantsToClose();
    auto& notifications = NotificationZManager::GetInstance();
    auto now = DateTimeHelper::getCurrentTimeStamp();
    notifications.scheduleNewNotification(ReceiveType::Five_Day_Idle, now + 5 * DateTimeHelper::day, nullptr, true);

    auto bonus = InfoController::GetInstance().getInstanceInfo<UserLoginBonusInfo>();
    if (!bonus) return;
    auto& rewards = LocalSettingData::current()->loginBonusRewardDict;
    int next = bonus->last_claim_id + 1;
    if (static_cast<int>(rewards.size()) < next) next = 1;
    std::int64_t interval = 0;
    readOptional(objectAt(rewards, std::to_string(next)), "interval", interval);
    if (auto time = bonus->last_claim_ts + interval; time > now)
        notifications.scheduleNewNotification(ReceiveType::Login_Bonus, time, nullptr, true);
}
