#include "game/features/lobby/DailyReset.h"

#include "game/core/DateTimeHelper.h"

std::int64_t startOfDay(std::int64_t now, std::int64_t timestampOffsetDailyReset) {
    std::int64_t shifted = now + timestampOffsetDailyReset;
    return shifted - shifted % DateTimeHelper::day - timestampOffsetDailyReset;
}

bool reloadIsDue(std::int64_t now, std::int64_t dayStart, std::int64_t lastReload) {
    return now > dayStart + DateTimeHelper::day || (lastReload > 0 && dayStart > lastReload);
}
