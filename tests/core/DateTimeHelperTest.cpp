/*
 * Checks the server's clock, the reading and writing of dates as UTC, and the wording of time
 * spans. The server's time is kept as a difference to the device's and moves with the world's
 * clock, so those tests need a World; the conversions of dates work without one.
 */
#include "game/core/DateTimeHelper.h"

#include "engine/scene/World.h"
#include "engine/text/TextStore.h"

#include <gtest/gtest.h>

using namespace DateTimeHelper;

TEST(DateTimeHelper, KeepsTheServersTime) {
    World world;
    world.clock.setDate(World::current().clock.now());
    auto device = getDeviceTimeStamp();
    EXPECT_EQ(getCurrentTimeStamp(), device);
    setLocalServerTime(device - 100);
    // The difference is device minus server, so a server that is 100 seconds behind gives +100.
    EXPECT_EQ(localServerTimeDiff(), 100);
    world.run(5);
    EXPECT_NEAR(static_cast<double>(getCurrentTimeStamp() - (device - 100)), 5, 1);
    // This stays the time that was set, while getCurrentTimeStamp() has moved on.
    EXPECT_EQ(localServerTime(), device - 100);
}

TEST(DateTimeHelper, ReadsDatesAsUtc) {
    EXPECT_EQ(timeStampFromText("1970-01-02 00:00:00"), 86400);
    EXPECT_EQ(timeStampFromText("2021-03-01 23:59:59"), 1614643199);
    // Wrong days, a missing time, hour 24, other separators and a trailing space all give the
    // earliest time and no exception.
    for (auto text : {"", "2021-02-30 00:00:00", "2021-01-01", "2021-01-01 24:00:00", "2021/01/01 00:00:00",
                      "2021-01-01 00:00:00 "})
        EXPECT_EQ(timeStampFromText(text), earliestTimeStamp) << text;
    EXPECT_EQ(textFromTimeStamp(1614643199), "2021-03-01 23:59:59");
    // Monday is 1 and Sunday 7; the epoch was a Thursday. One second before it is Wednesday, so
    // days must be rounded down: -1 / 86400 cut towards zero would still say Thursday.
    EXPECT_EQ(dayOfWeek(0), 4);
    EXPECT_EQ(dayOfWeek(-1), 3);
    EXPECT_EQ(dayOfWeek(timeStampFromText("2021-01-03 20:00:00")), 7);
}

TEST(DateTimeHelper, WritesDatesAndTimesOfDay) {
    auto time = timeStampFromText("2021-03-01 00:05:09");
    EXPECT_EQ(textFromTimeStamp(time), "2021-03-01 00:05:09");
    EXPECT_EQ(textFromTimeStamp(time, "H:mm:ss"), "0:05:09");
    // The small h counts twelve hours, so midnight is 12.
    EXPECT_EQ(textFromTimeStamp(time, "h:mm"), "12:05");
    EXPECT_EQ(textFromTimeStamp(3599, "mm:ss"), "59:59");
}

TEST(DateTimeHelper, TellsSpansInThePlayersLanguage) {
    World world;
    auto& texts = world.service<TextStore>();
    auto say = [&](const char* key, const char* text) { texts.set("en", std::string("[[common_") + key + "]]", text); };
    say("hour", "h"), say("minute", "m"), say("second", "s"), say("day", "day"), say("short_day", "d");
    say("last_login", "Seen"), say("last_login_time", "hour{0} ago"), say("last_login_date", "day{0} ago");
    EXPECT_EQ(getLastActiveString(0), "Seen 0 hour ago");
    // Hours are rounded up, so 3601 seconds are 2. The {0} in the text takes the plural ending,
    // not the number.
    EXPECT_EQ(getLastActiveString(3601), "Seen 2 hours ago");
    EXPECT_EQ(getLastActiveString(day), "Seen 1 day ago");
    EXPECT_EQ(getTimeUsedStringWithFormat(59.9), "00m 59s");
    // 90000 seconds are 25 hours; whole days are left off, which leaves 01h.
    EXPECT_EQ(getTimeUsedStringWithFormat(90000), "01h 00m 00s");
    EXPECT_EQ(getCountDownTime(day), "1 day +");
    // The number is the whole days, but the plural starts with the first second beyond one day.
    EXPECT_EQ(getCountDownTime(day + 1), "1 days +");
    EXPECT_EQ(getCountDownTime(day - 1), "23h 59m");
    EXPECT_EQ(getDuration(day), "1d ");
    EXPECT_EQ(getDuration(day + 3660), "1d 01h 01m");
    // Such a word gets no "s", though it's stored under "en": the word decides, not the language.
    say("day", "天");
    EXPECT_EQ(getCountDownTime(3 * day), "3 天 +");
}
