#pragma once
#include "game/core/DateTimeHelper.h"

#include <optional>
#include <string>

// From when and until when something applies, both ends included; 0 for an open one.
struct TimeWindow {
    std::int64_t from = 0, to = 0;

    TimeWindow() = default;
    // An absent text leaves its end open. One that is no date, such as an empty one, lies before all time.
    TimeWindow(const std::optional<std::string>& from, const std::optional<std::string>& to)
        : from(from ? DateTimeHelper::timeStampFromText(*from) : 0),
          to(to ? DateTimeHelper::timeStampFromText(*to) : 0) {}

    bool contains(std::int64_t time) const { return from <= time && (to == 0 || time <= to); }
    bool isOpenNow() const { return contains(DateTimeHelper::getCurrentTimeStamp()); }
};
