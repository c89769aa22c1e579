#include "game/ui/widgets/CountDown.h"

#include "game/core/DateTimeHelper.h"

COMPONENT(CountDown)

Routine untilServerTime(std::int64_t time) {
    constexpr std::int64_t aMinute = 60; // clocks are set, and devices sleep
    for (std::int64_t left; (left = time - DateTimeHelper::getCurrentTimeStamp()) > 0;)
        co_await unscaledSeconds(static_cast<double>(std::min(left, aMinute)));
}

void CountDown::until(std::int64_t time, bool toTheSecond) {
    _end = time;
    _toTheSecond = toTheSecond;
    stopRoutine("count");
    timeLabel->setText({});
    if (time && active()) start(run(), "count");
}

Routine CountDown::run() {
    // Whoever hears that it is over may call until() again, so it never tells from within that.
    if (_end <= DateTimeHelper::getCurrentTimeStamp()) co_await nextFrame();
    for (std::int64_t left; (left = _end - DateTimeHelper::getCurrentTimeStamp()) > 0;) {
        bool seconds = _toTheSecond && left < DateTimeHelper::day;
        timeLabel->setText(seconds ? DateTimeHelper::textFromTimeStamp(left, "H:mm:ss")
                                   : DateTimeHelper::getCountDownTime(left));
        // Other texts end with minutes.
        co_await unscaledSeconds(seconds ? 1 : static_cast<double>(std::min(left, left % 60 + 1)));
    }
    over();
}
