#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// The game's one notion of now: the server's clock, however wrong the device's is. All time stamps are whole seconds
// since 1970 in UTC, and the calendar is the Gregorian one on every device.
namespace DateTimeHelper {
std::int64_t getCurrentTimeStamp(); // on the server's clock
std::int64_t getDeviceTimeStamp();
std::int64_t localServerTimeDiff(); // how much the device runs ahead
std::int64_t localServerTime();     // the last one received

void setLocalServerTime(std::int64_t serverTimeStamp); // from a reply that just came in

// "2021-01-31 10:00:00", read as UTC. Any other text is the earliest date there is.
std::int64_t timeStampFromText(std::string_view text);
// The UTC date or time of day: "yyyy-MM-dd HH:mm:ss", "H:mm", "mm:ss" and the like
std::string textFromTimeStamp(std::int64_t timeStamp, std::string_view format = "yyyy-MM-dd HH:mm:ss");
constexpr std::int64_t earliestTimeStamp = -62135596800;

constexpr std::int64_t day = 24 * 60 * 60;
constexpr std::int64_t timeOfDay(std::int64_t timeStamp) {
    return ((timeStamp % day) + day) % day;
}
constexpr int dayOfWeek(std::int64_t timeStamp) { // Monday 1 to Sunday 7; 1970 began on a Thursday
    auto days = (timeStamp - timeOfDay(timeStamp)) / day;
    return static_cast<int>(((days + 3) % 7 + 7) % 7) + 1;
}

// Spans of seconds in the player's language
std::string getLastActiveString(std::int64_t seconds);   // since another player was last seen
std::string getTimeUsedStringWithFormat(double seconds); // 07min 30s
std::string getCountDownTime(std::int64_t seconds);      // 3 d +, and below one 05h 20min
std::string getDuration(std::int64_t seconds);           // 3d 05h 20min
} // namespace DateTimeHelper
