#include "game/ui/widgets/CountDown.h"

#include "game/core/DateTimeHelper.h"

COMPONENT(CountDown)

void CountDown::until(std::int64_t time) {
    _end = time;
    stopRoutine("count");
    timeLabel->setText({});
    if (time && active()) start(run(), "count");
}

Routine CountDown::run() {
    for (std::int64_t left; (left = _end - DateTimeHelper::getCurrentTimeStamp()) > 0;) {
        timeLabel->setText(DateTimeHelper::getCountDownTime(left));
        co_await unscaledSeconds(static_cast<double>(left % 60 + 1)); // texts end with minutes
    }
    over();
}
