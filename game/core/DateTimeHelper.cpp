#include "game/core/DateTimeHelper.h"

#include "engine/scene/World.h"

#include <fmt/format.h>

#include <atomic>
#include <charconv>
#include <chrono>

namespace {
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
    return getDeviceTimeStamp() - localServerTimeDiff();
}

std::int64_t DateTimeHelper::localServerTimeDiff() {
    return serverClock().difference;
}

std::int64_t DateTimeHelper::localServerTime() {
    return serverClock().lastReceived;
}

void DateTimeHelper::setLocalServerTime(std::int64_t serverTimeStamp) {
    serverClock().lastReceived = serverTimeStamp;
    serverClock().difference = getDeviceTimeStamp() - serverTimeStamp;
}

std::int64_t DateTimeHelper::timeStampFromText(std::string_view text) {
    constexpr std::string_view pattern = "0000-00-00 00:00:00";
    if (text.size() != pattern.size()) return earliestTimeStamp;
    for (std::size_t i = 0; i < text.size(); ++i) {
        bool digit = '0' <= text[i] && text[i] <= '9';
        if (pattern[i] == '0' ? !digit : text[i] != pattern[i]) return earliestTimeStamp;
    }
    auto number = [text](std::size_t at, std::size_t length) {
        int value = 0;
        std::from_chars(text.data() + at, text.data() + at + length, value);
        return value;
    };
    std::chrono::year_month_day date(std::chrono::year(number(0, 4)), std::chrono::month(number(5, 2)),
                                     std::chrono::day(number(8, 2)));
    int hour = number(11, 2), minute = number(14, 2), second = number(17, 2);
    if (!date.ok() || number(0, 4) < 1 || hour > 23 || minute > 59 || second > 59) return earliestTimeStamp;
    return std::chrono::sys_days(date).time_since_epoch().count() * day + hour * 3600 + minute * 60 + second;
}

std::string DateTimeHelper::textFromTimeStamp(std::int64_t timeStamp) {
    auto time = timeOfDay(timeStamp);
    std::chrono::year_month_day date(std::chrono::sys_days(std::chrono::days((timeStamp - time) / day)));
    return fmt::format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", static_cast<int>(date.year()),
                       static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()), time / 3600,
                       time / 60 % 60, time % 60);
}
