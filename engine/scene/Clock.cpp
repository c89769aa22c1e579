/*
 * Steps the world's clocks by a frame and works out the device's offset from UTC.
 */
#include "engine/scene/Clock.h"

#include <ctime>

void Clock::advance(double seconds) {
    _unscaledFrame = seconds;
    _frame = seconds * scale;
    _unscaled += _unscaledFrame;
    _game += _frame;
    _date = _date.load() + std::chrono::duration_cast<Date::duration>(std::chrono::duration<double>(seconds));
}

std::chrono::seconds Clock::localOffset() const {
    if (_offsetSet) return _offset;
    std::time_t time = std::chrono::system_clock::to_time_t(now());
    std::tm local{};
    // The offset belongs to this very moment, so summer time is counted in.
    localtime_r(&time, &local);
    return std::chrono::seconds(local.tm_gmtoff);
}
