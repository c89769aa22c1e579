/*
 * Keeps the distance between the device's clock and the server's, and turns time stamps and spans
 * into text and back. A reply's time goes into setLocalServerTime, which stores the difference;
 * from then on the current time is the device's time less that difference. The calendar functions
 * split a time stamp into whole days and the time of day. The functions for spans take plain
 * seconds and get their units from the localised texts.
 */
#include "game/core/DateTimeHelper.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/core/Texts.h"

#include <fmt/format.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <chrono>
#include <optional>

namespace {
// Atomic, so that one thread can read the clock while another sets it. The difference of 0 means
// that the device's time counts until the server's is known.
struct ServerClock {
    std::atomic<std::int64_t> difference = 0, lastReceived = 0;
};

ServerClock& serverClock() {
    return World::current().service<ServerClock>();
}
} // namespace

std::int64_t DateTimeHelper::getDeviceTimeStamp() {
    return std::chrono::floor<std::chrono::seconds>(World::current().clock.now()).time_since_epoch().count();
}

std::int64_t DateTimeHelper::getCurrentTimeStamp() {
    // If the device showed 1000 when the server said 990, the difference is 10, and at 1060 on the
    // device it is 1050 here.
    return getDeviceTimeStamp() - localServerTimeDiff();
}

std::int64_t DateTimeHelper::localServerTimeDiff() {
    return serverClock().difference;
}

std::int64_t DateTimeHelper::localServerTime() {
    return serverClock().lastReceived;
}

void DateTimeHelper::setLocalServerTime(std::int64_t serverTimeStamp) {
    constexpr std::int64_t latest = 253'402'300'799; // the end of the year 9999
    // The limits keep a nonsensical time from overflowing the subtraction below.
    serverTimeStamp = std::clamp<std::int64_t>(serverTimeStamp, 0, latest);
    serverClock().lastReceived = serverTimeStamp;
    serverClock().difference = getDeviceTimeStamp() - serverTimeStamp;
}

// Checks the shape first, then the calendar: "2021-02-30 10:00:00" has the right shape but is no
// date.
std::int64_t DateTimeHelper::timeStampFromText(std::string_view text) {
    constexpr std::string_view pattern = "0000-00-00 00:00:00";
    if (text.size() != pattern.size()) return earliestTimeStamp;
    for (std::size_t i = 0; i < text.size(); ++i) {
        bool digit = '0' <= text[i] && text[i] <= '9';
        if (pattern[i] == '0' ? !digit : text[i] != pattern[i]) return earliestTimeStamp;
    }
    // The digits have been checked already, so reading them can't fail.
    auto number = [text](std::size_t at, std::size_t length) {
        int value = 0;
        std::from_chars(text.data() + at, text.data() + at + length, value);
        return value;
    };
    std::chrono::year_month_day date(std::chrono::year(number(0, 4)), std::chrono::month(number(5, 2)),
                                     std::chrono::day(number(8, 2)));
    int hour = number(11, 2), minute = number(14, 2), second = number(17, 2);
    if (!date.ok() || number(0, 4) < 1 || hour > 23 || minute > 59 || second > 59) return earliestTimeStamp;
    // "1970-01-02 01:00:00" is 1 day and 1 hour, hence 86400 + 3600 = 90000.
    return std::chrono::sys_days(date).time_since_epoch().count() * day + hour * 3600 + minute * 60 + second;
}

std::string DateTimeHelper::textFromTimeStamp(std::int64_t timeStamp, std::string_view format) {
    auto time = timeOfDay(timeStamp);
    // Taking off the time of day first makes the division exact, also before 1970: -1 is day -1 at
    // 86399 seconds, the last second of 1969.
    std::chrono::year_month_day date(std::chrono::sys_days(std::chrono::days((timeStamp - time) / day)));
    std::string text;
    while (!format.empty()) {
        char kind = format.front();
        // A run of one letter is one number, and its length is the least width: at nine o'clock
        // "H" gives 9 and "HH" gives 09.
        auto digits = std::min(format.find_first_not_of(kind), format.size());
        auto number = [&, kind]() -> std::optional<std::int64_t> {
            switch (kind) {
            case 'y': return static_cast<int>(date.year());
            case 'M': return static_cast<unsigned>(date.month());
            case 'd': return static_cast<unsigned>(date.day());
            case 'H': return time / 3600;
            // Hours 0 and 12 both become 12, and 13 becomes 1.
            case 'h': return (time / 3600 + 11) % 12 + 1;
            case 'm': return time / 60 % 60;
            case 's': return time % 60;
            default: return {};
            }
        }();
        // A character that stands for no number is copied as often as it occurs.
        text += number ? fmt::format("{:0{}}", *number, digits) : std::string(digits, kind);
        format.remove_prefix(digits);
    }
    return text;
}

namespace {
// Whole days are dropped here, so callers may pass the full span: 93660 seconds give 02 and 01.
std::string hoursAndMinutes(std::int64_t seconds) {
    return fmt::format("{:02}{} {:02}{}", seconds % DateTimeHelper::day / 3600, localised("[[common_hour]]"),
                       seconds / 60 % 60, localised("[[common_minute]]"));
}
} // namespace

std::string DateTimeHelper::getLastActiveString(std::int64_t seconds) {
    bool today = seconds < day;
    // Hours are rounded up, days down: 3601 seconds are 2 hours, 100000 seconds are 1 day.
    auto count = today ? (seconds + 3599) / 3600 : seconds / day;
    auto unit = localised(today ? "[[common_last_login_time]]" : "[[common_last_login_date]]");
    return fmt::format("{} {} {}", localised("[[common_last_login]]"), count, filled(unit, {count > 1 ? "s" : ""}));
}

std::string DateTimeHelper::getTimeUsedStringWithFormat(double seconds) {
    auto whole = static_cast<std::int64_t>(seconds);
    auto minute = localised("[[common_minute]]"), second = localised("[[common_second]]");
    auto text = fmt::format("{:02}{} {:02}{}", whole / 60 % 60, minute, whole % 60, second);
    // The hour is put in front only from 3600 seconds on: 3725 seconds give 01, 02 and 05.
    if (whole < 3600) return text;
    return fmt::format("{:02}{} {}", whole % day / 3600, localised("[[common_hour]]"), text);
}

std::string DateTimeHelper::getCountDownTime(std::int64_t seconds) {
    if (seconds < day) return hoursAndMinutes(seconds);
    auto unit = localised("[[common_day]]");
    // Only whole days are counted, with the plus sign for the rest: 200000 seconds show 2.
    return fmt::format("{} {}{} +", seconds / day, unit, seconds > day && takesPluralS(unit) ? "s" : "");
}

std::string DateTimeHelper::getDuration(std::int64_t seconds) {
    if (seconds < day) return hoursAndMinutes(seconds);
    // A rest of less than a minute would read as zero hours and minutes, so it is left out.
    return fmt::format("{}{} {}", seconds / day, localised("[[common_short_day]]"),
                       seconds % day < 60 ? "" : hoursAndMinutes(seconds));
}
