#include "game/core/DateTimeHelper.h"

#include "engine/scene/World.h"

#include <gtest/gtest.h>

using namespace DateTimeHelper;

TEST(DateTimeHelper, KeepsTheServersTime) {
    World world;
    world.clock.setDate(World::current().clock.now());
    auto device = getDeviceTimeStamp();
    EXPECT_EQ(getCurrentTimeStamp(), device);
    setLocalServerTime(device - 100);
    EXPECT_EQ(localServerTimeDiff(), 100);
    world.run(5);
    EXPECT_NEAR(static_cast<double>(getCurrentTimeStamp() - (device - 100)), 5, 1);
    EXPECT_EQ(localServerTime(), device - 100);
}

TEST(DateTimeHelper, ReadsDatesAsUtc) {
    EXPECT_EQ(timeStampFromText("1970-01-02 00:00:00"), 86400);
    EXPECT_EQ(timeStampFromText("2021-03-01 23:59:59"), 1614643199);
    for (auto text : {"", "2021-02-30 00:00:00", "2021-01-01", "2021-01-01 24:00:00", "2021/01/01 00:00:00",
                      "2021-01-01 00:00:00 "})
        EXPECT_EQ(timeStampFromText(text), earliestTimeStamp) << text;
    EXPECT_EQ(textFromTimeStamp(1614643199), "2021-03-01 23:59:59");
    EXPECT_EQ(dayOfWeek(0), 4);
    EXPECT_EQ(dayOfWeek(-1), 3);
    EXPECT_EQ(dayOfWeek(timeStampFromText("2021-01-03 20:00:00")), 7);
}
