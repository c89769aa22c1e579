#pragma once
#include <atomic>
#include <chrono>
#include <functional>

// The world's time. Game time follows the scale, unscaled time doesn't. Headless the clock is stepped by hand and the
// device's date moves with it, so a test decides what time it is; the app lets it follow the device.
class Clock {
public:
    using Date = std::chrono::system_clock::time_point;

    double scale = 1;

    double game() const { return _game; }
    double unscaled() const { return _unscaled; } // real seconds since the start
    double frameTime() const { return _frame; }   // of the game clock
    double unscaledFrameTime() const { return _unscaledFrame; }

    Date now() const { return _deviceTime ? std::chrono::system_clock::now() : _date.load(); } // UTC
    std::chrono::seconds localOffset() const; // what the device adds to UTC at this time
    // Seconds since 1970 that go on evenly when somebody sets the device's clock.
    double steadyUnixSeconds() const { return _startUnix + _unscaled; }

    void advance(double seconds);
    void followDevice() { _deviceTime = true; }
    bool followsDevice() const { return _deviceTime; }
    void setDate(Date date) { _date = date; }
    void setLocalOffset(std::chrono::seconds offset) { _offset = offset, _offsetSet = true; }

private:
    double _game = 0, _unscaled = 0, _frame = 0, _unscaledFrame = 0;
    double _startUnix = std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
    std::atomic<Date> _date = std::chrono::system_clock::now(); // workers ask for it as well
    std::chrono::seconds _offset{};
    bool _deviceTime = false, _offsetSet = false;
};
