/*
 * Counts down to the end of a time window in a label, then hides its object and fires over; a
 * window whose end is 0 hides it at once.
 */
#include "game/features/events/EventClock.h"

#include "engine/scene/World.h"
#include "game/features/events/EventRecords.h"

COMPONENT(EventClock)

void EventClock::show(const TimeWindow& window) {
    stopRoutine("clock");
    object().setActive(window.to != 0);
    if (window.to != 0) start(run(window.to), "clock");
}

Routine EventClock::run(std::int64_t end) {
    std::int64_t left;
    while ((left = end - DateTimeHelper::getCurrentTimeStamp()) >= 0) {
        std::string text = eventTimeText(left);
        object().component<Widget>()->setAlpha(text.empty() ? 0 : 1);
        timeLabel->setText(std::move(text));
        // With 125 seconds left it sleeps 6 and wakes at 119, just as the minute changes.
        co_await unscaledSeconds(static_cast<double>(left % 60 + 1)); // texts end with minutes
    }
    object().setActive(false);
    over();
}
