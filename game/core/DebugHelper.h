#pragma once
#include "engine/base/Log.h"
#include "engine/base/Signal.h"

#include <atomic>

// Reports each logged error to those who count them, in the next frame, whatever thread it came from. The log itself
// goes on as before. A service of the app's world; tests do without.
class DebugHelper {
public:
    DebugHelper();
    ~DebugHelper() { setLogSink(_before); }

    Signal<const std::string&> logged; // every line, likewise in the next frame

private:
    LogSink _before;
    std::atomic<bool> _reporting = false;
};
