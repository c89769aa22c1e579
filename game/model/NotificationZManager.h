#pragma once
#include "engine/scene/World.h"
#include "game/model/Theme.h"

#include <optional>
#include <string>
#include <vector>

enum class ReceiveType {
    STA_Full = 1, // all energy is back
    Special_Mission,
    Constellation,
    Five_Day_Idle,
    Time_Limit_Mission,
    Login_Bonus,
    Free_Summon
};
enum class ReceiveTimeRange { AnyTime, None, DayTime_8_am_12_pm };

// Calls the player back when something waits for him. What he doesn't want to hear now stays listed, and is scheduled
// when he changes his mind.
class NotificationZManager : public RoutineOwner {
public:
    static NotificationZManager& GetInstance() { return World::current().service<NotificationZManager>(); }

    std::vector<ReceiveType> receiveTypeList; // the kinds that he wants
    ReceiveTimeRange timeRange = ReceiveTimeRange::AnyTime;

    struct LocalNotificationData {
        int id;
        ReceiveType receiveType;
        std::int64_t time; // on the server's clock, as all times here
        bool isPending;
        int themeId; // 0 for none
    };
    std::vector<LocalNotificationData> pendingNotificationList;

    NotificationZManager();
    void initNotificationGM(); // once a run: what the last one scheduled, and the way for messages of the server
    // With clearAll, in place of all others of its kind.
    void scheduleNewNotification(ReceiveType type, std::int64_t time, const Theme* theme, bool clearAll);
    void removeNotification(ReceiveType type);
    void updateNotificationSetting(bool syncToServer, std::vector<ReceiveType> newReceiveTypeList,
                                   ReceiveTimeRange newTimeRange);

private:
    Routine syncTokenToServer();
    bool isWanted(const LocalNotificationData& entry) const;
    static void cancelLocalNotification(LocalNotificationData& entry);

    std::optional<std::string> _deviceToken;
    bool _started = false;
};
