#pragma once
#include "engine/ui/Label.h"
#include "game/core/TimeWindow.h"

// The time that an event still lasts. It hides where there is nothing to say, and sleeps until another text is due.
class EventClock : public Component {
public:
    void show(const TimeWindow& window);
    Signal<> over;

    Ref<Label> timeLabel;
    FIELDS(EventClock, NoFields, timeLabel)

private:
    Routine run(std::int64_t end);
};
