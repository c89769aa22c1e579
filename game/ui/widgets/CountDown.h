#pragma once
#include "engine/ui/Label.h"

Routine untilServerTime(std::int64_t time);

// The time left on its label. It sleeps until another text is due.
class CountDown : public Component {
public:
    void until(std::int64_t time, bool toTheSecond = false); // on the server's clock; 0 for ever
    void through(std::int64_t lastSecond) { until(lastSecond ? lastSecond + 1 : 0); }
    Signal<> over;

    Ref<Label> timeLabel;
    FIELDS(CountDown, NoFields, timeLabel)

protected:
    void onEnabled() override { until(_end, _toTheSecond); }

private:
    Routine run();
    std::int64_t _end = 0;
    bool _toTheSecond = false; // on its last day
};
