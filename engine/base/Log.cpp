#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace {
std::mutex sinkLock;
LogSink currentSink;
} // namespace

void writeLog(LogLevel level, std::string_view text) {
    LogSink sink;
    {
        std::lock_guard lock(sinkLock);
        sink = currentSink;
    }
    if (sink) return sink(level, text);
    if (level == LogLevel::Info) return;
    const char* name = level == LogLevel::Warning ? "warning" : "error";
    std::fprintf(stderr, "%s: %.*s\n", name, static_cast<int>(text.size()), text.data());
}

LogSink setLogSink(LogSink sink) {
    std::lock_guard lock(sinkLock);
    return std::exchange(currentSink, std::move(sink));
}
