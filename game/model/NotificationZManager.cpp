/*
 * Keeps the device's planned reminders in line with what the player wants to receive. A planned
 * reminder lives in three places under one id: with the device, in a small file with its type and
 * theme, and in pendingNotificationList. At the start the list is rebuilt from the first two.
 * Reminders that aren't wanted are cancelled at the device but stay in the list, so that a later
 * change of the settings can plan them again.
 */
#include "game/model/NotificationZManager.h"

#include "engine/device/Notifications.h"
#include "engine/text/TextStore.h"
#include "game/core/DateTimeHelper.h"
#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/AccountRequests.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"

#include <boost/json/serialize.hpp>

#include <algorithm>
#include <climits>

namespace {
// An empty result means that there is nothing to show, and scheduleNewNotification then plans
// nothing. That is so for a missing translation, a mission without a theme and the kind
// Constellation.
std::string messageOf(ReceiveType type, const Theme* theme) {
    auto text = [&](const char* key) {
        std::string found = localised(key);
        return found.find("[[") == found.npos ? found : std::string(); // not in this language
    };
    switch (type) {
        using enum ReceiveType;
    case STA_Full: return text("[[notification_1_msg]]");
    case Five_Day_Idle: return text("[[notification_8_msg]]");
    case Login_Bonus: return text("[[notification_10_msg]]");
    case Free_Summon: return text("[[notification_11_msg]]");
    case Special_Mission:
    case Time_Limit_Mission: {
        if (!theme) return {};
        std::string message = text(type == Special_Mission ? "[[notification_2_msg]]" : "[[notification_9_msg]]");
        constexpr std::string_view place = "{{theme_name}}";
        // Only the first placeholder is replaced; a translation without one is used as it is.
        if (auto at = message.find(place); at != message.npos)
            message.replace(at, place.size(), localised(theme->name));
        return message;
    }
    case Constellation: break;
    }
    return {};
}

// The kinds as a JSON array of their numbers, such as [1,3], for both the settings file and the
// server.
std::string listText(const std::vector<ReceiveType>& kinds) {
    List list;
    for (auto kind : kinds) list.push_back(static_cast<int>(kind));
    return boost::json::serialize(list);
}
} // namespace

// The kinds 1 to 7 are wanted until updateNotificationSetting says otherwise.
NotificationZManager::NotificationZManager() {
    for (int kind = 1; kind <= 7; ++kind) receiveTypeList.push_back(static_cast<ReceiveType>(kind));
}

void NotificationZManager::initNotificationGM() {
    // A second run would add the same reminders to the list again.
    if (_started) return;
    _started = true;
    auto& device = Notifications::GetInstance();
    auto& files = UserDefaultZManager::GetInstance();
    auto launchedBy = device.launchedBy();
    for (auto& [id, entry] : device.scheduled) {
        auto key = std::to_string(id);
        // What has been shown needs no file any more and doesn't enter the list.
        if (device.fired(id)) {
            files.Remove(key, FileType::AndroidLocalNotification);
            continue;
        }
        Value stored = parseJson(files.Load<std::string>(key, FileType::AndroidLocalNotification));
        if (!stored.is_object() || id == launchedBy) continue;
        int type = 0, themeId = 0;
        readOptional(stored.get_object(), "type", type, "themeId", themeId);
        auto seconds = std::chrono::floor<std::chrono::seconds>(entry.at).time_since_epoch().count();
        // The list holds server time, so the difference to the device's clock is taken off: 1000
        // on the device with a difference of 30 is kept as 970. isWanted adds it back.
        pendingNotificationList.push_back(
            {id, static_cast<ReceiveType>(type), seconds - DateTimeHelper::localServerTimeDiff(), true, themeId});
    }
    start(syncTokenToServer());
}

Routine NotificationZManager::syncTokenToServer() {
    std::string token = co_await Notifications::GetInstance().registerForPush();
    if (token.empty()) co_return;
    // Kept before the wait, so that a change of the settings in the meantime can already send it.
    _deviceToken = token;
    co_await until([] { return !ServerConnection::accessToken().empty(); }, 5); // there is an account
    ServerConnection::GetInstance().sendQuietly(ActionUpdateNotificationToken(_deviceToken, {}, {}));
}

// Of the time ranges, AnyTime lets all through and the daytime one looks at the hour; any other
// blocks everything. The entry's server time is first moved to the device's clock and then to its
// time zone. 7:30 is 27000 seconds, below 28800, and is refused; 8:00 and later, up to midnight,
// passes.
bool NotificationZManager::isWanted(const LocalNotificationData& entry) const {
    if (std::ranges::count(receiveTypeList, entry.receiveType) == 0) return false;
    if (timeRange != ReceiveTimeRange::DayTime_8_am_12_pm) return timeRange == ReceiveTimeRange::AnyTime;
    auto local = entry.time + DateTimeHelper::localServerTimeDiff() + World::current().clock.localOffset().count();
    return DateTimeHelper::timeOfDay(local) >= 8 * 3600;
}

void NotificationZManager::cancelLocalNotification(LocalNotificationData& entry) {
    // The exchange clears the mark as it tests it, so a reminder is cancelled at the device once
    // at most.
    if (std::exchange(entry.isPending, false)) Notifications::GetInstance().cancel(entry.id);
}

void NotificationZManager::scheduleNewNotification(ReceiveType type, std::int64_t time, const Theme* theme,
                                                   bool clearAll) {
    std::string message = messageOf(type, theme);
    // Returns before the removal below, so older reminders of the type stay if there is no text
    // for a new one.
    if (message.empty()) return;
    if (clearAll) removeNotification(type);
    // The device takes an int, so a time too far off is cut to its range instead of wrapping
    // round. A time in the past gives a negative delay.
    auto delay = std::clamp<std::int64_t>(time - DateTimeHelper::getCurrentTimeStamp(), INT_MIN, INT_MAX);
    int id = Notifications::GetInstance().schedule(localised("[[notification_default_title]]"), message,
                                                   static_cast<int>(delay));
    Dict stored{{"type", static_cast<int>(type)}};
    if (theme) stored["themeId"] = theme->theme_id;
    // Stored under the id the device gave, by which initNotificationGM finds type and theme again
    // after a restart.
    UserDefaultZManager::GetInstance().Save(boost::json::serialize(stored), std::to_string(id),
                                            FileType::AndroidLocalNotification);
    auto& entry = pendingNotificationList.emplace_back(id, type, time, true, theme ? theme->theme_id : 0);
    // Checked only after planning, because the entry has to be in the list even if it isn't wanted
    // now.
    if (!isWanted(entry)) cancelLocalNotification(entry);
}

void NotificationZManager::removeNotification(ReceiveType type) {
    std::erase_if(pendingNotificationList, [&](auto& entry) {
        if (entry.receiveType != type) return false;
        // Without this the device would still show a reminder that the list no longer knows.
        cancelLocalNotification(entry);
        return true;
    });
}

void NotificationZManager::updateNotificationSetting(bool syncToServer, std::vector<ReceiveType> newReceiveTypeList,
                                                     ReceiveTimeRange newTimeRange) {
    // Sorts copies, so the same kinds in another order are no change.
    auto sorted = [](auto list) { return std::ranges::sort(list), list; };
    bool kindsChange = sorted(newReceiveTypeList) != sorted(receiveTypeList), rangeChanges = newTimeRange != timeRange;
    if (!kindsChange && !rangeChanges) return;
    receiveTypeList = std::move(newReceiveTypeList);
    timeRange = newTimeRange;

    for (auto& entry : pendingNotificationList)
        if (!isWanted(entry)) cancelLocalNotification(entry);
    // Goes over a copy, as scheduleNewNotification removes and adds entries in the list itself.
    // Its last argument makes the new reminder replace the cancelled entry instead of standing
    // beside it.
    for (auto& entry : std::vector(pendingNotificationList))
        if (!entry.isPending && isWanted(entry))
            scheduleNewNotification(entry.receiveType, entry.time,
                                    LocalSettingData::current()->themeList.find(entry.themeId).get(), true);

    auto& files = UserDefaultZManager::GetInstance();
    std::optional<std::string> kinds;
    // Stays without a value if the kinds are the same, so they are neither saved nor sent; the
    // time range is sent in either case.
    if (kindsChange) kinds = listText(receiveTypeList);
    if (kinds) files.Save(*kinds, "notificationSetting_receiveTypeList", FileType::UserDefault);
    if (rangeChanges) files.Save(static_cast<int>(timeRange), "notificationSetting_timeRange", FileType::UserDefault);
    if (syncToServer)
        ServerConnection::GetInstance().sendQuietly(
            ActionUpdateNotificationToken(_deviceToken, kinds, static_cast<int>(timeRange)));
}
