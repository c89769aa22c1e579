/*
 * Checks which notifications reach the device and which are held back by the player's settings.
 * The manager keeps the requests and applies the chosen kinds and hours, and the device's
 * scheduled list shows what got through.
 */
#include "engine/device/Notifications.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/model/NotificationZManager.h"

#include <gtest/gtest.h>

namespace {
struct NotificationTest : testing::Test {
    World world;
    NotificationZManager& manager = NotificationZManager::GetInstance();
    Notifications& device = Notifications::GetInstance();
    std::int64_t morning = DateTimeHelper::timeStampFromText("2021-05-05 07:30:00");

    NotificationTest() {
        // The clock stands at 06:30, so the notification time still lies ahead.
        world.clock.setDate(Clock::Date(std::chrono::seconds(morning - 3600)));
        // With no local offset, 07:30 UTC is also 07:30 for the player, and that is outside the
        // range from 8 am to 12 pm.
        world.clock.setLocalOffset({});
        for (auto* key : {"1", "8", "10", "11"})
            world.service<TextStore>().set("en", std::string("[[notification_") + key + "_msg]]", "Come back!");
    }
};
} // namespace

TEST_F(NotificationTest, OneOfAKindWaits) {
    manager.scheduleNewNotification(ReceiveType::Login_Bonus, morning, nullptr, true);
    manager.scheduleNewNotification(ReceiveType::Login_Bonus, morning + 60, nullptr, true);
    manager.scheduleNewNotification(ReceiveType::Special_Mission, morning, nullptr, true); // of no theme
    // The later request for the login bonus replaced the earlier one, and the mission without a
    // theme was never scheduled.
    ASSERT_EQ(device.scheduled.size(), 1u);
    EXPECT_EQ(device.scheduled.begin()->second.at, Clock::Date(std::chrono::seconds(morning + 60)));
    EXPECT_EQ(manager.pendingNotificationList.size(), 1u);
}

TEST_F(NotificationTest, WhatThePlayerDoesntWantWaitsUntilHeDoes) {
    using enum ReceiveTimeRange;
    auto kinds = manager.receiveTypeList;
    manager.updateNotificationSetting(false, kinds, DayTime_8_am_12_pm);
    manager.scheduleNewNotification(ReceiveType::Free_Summon, morning, nullptr, true);
    EXPECT_TRUE(device.scheduled.empty());
    // The request wasn't lost. Widening the hours is enough to schedule it, without asking again.
    manager.updateNotificationSetting(false, kinds, AnyTime);
    EXPECT_EQ(device.scheduled.size(), 1u);

    // Relies on Free_Summon being the last of the manager's kinds.
    kinds.pop_back(); // no free summons
    manager.updateNotificationSetting(false, kinds, AnyTime);
    manager.scheduleNewNotification(ReceiveType::Free_Summon, morning, nullptr, true);
    manager.updateNotificationSetting(false, kinds, None);
    manager.updateNotificationSetting(false, kinds, AnyTime);
    // Opening the hours again doesn't help a kind the player has turned off. Both conditions have
    // to hold.
    EXPECT_TRUE(device.scheduled.empty());
    kinds.push_back(ReceiveType::Free_Summon);
    manager.updateNotificationSetting(false, kinds, AnyTime);
    EXPECT_EQ(device.scheduled.size(), 1u);
}
