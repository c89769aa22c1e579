/*
 * Plain arithmetic on seconds: one function finds when the day began, the other decides from that
 * whether to reload.
 */
#include "game/features/lobby/DailyReset.h"

#include "game/core/DateTimeHelper.h"

std::int64_t startOfDay(std::int64_t now, std::int64_t timestampOffsetDailyReset) {
    std::int64_t shifted = now + timestampOffsetDailyReset;
    // Shifting makes the reset fall on a multiple of a day. With now 90000 and offset 3600: 93600
    // less the remainder 7200 less 3600 gives 82800.
    return shifted - shifted % DateTimeHelper::day - timestampOffsetDailyReset;
}

bool reloadIsDue(std::int64_t now, std::int64_t dayStart, std::int64_t lastReload) {
    constexpr std::int64_t hour = 3600;
    bool wasAhead = now < dayStart - hour; // the device's clock, and somebody put it back
    // Exactly one day after dayStart isn't due yet; a lastReload of 0 switches the last test off.
    return wasAhead || now > dayStart + DateTimeHelper::day || (lastReload > 0 && dayStart > lastReload);
}
