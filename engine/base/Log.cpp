/*
 * Passes each message to the current sink, or to stderr if none is set; a mutex guards the sink.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>
#include <utility>

namespace {
std::mutex sinkLock;
LogSink currentSink;

void writeToTerminal(LogLevel level, std::string_view text) {
    if (level == LogLevel::Info) return;
    const char* name = level == LogLevel::Warning ? "warning" : "error";
    std::fprintf(stderr, "%s: %.*s\n", name, static_cast<int>(text.size()), text.data());
}
} // namespace

void writeLog(LogLevel level, std::string_view text) {
    // The sink is copied and called outside the lock, so it may itself log or replace the sink
    // without a deadlock.
    LogSink sink;
    {
        std::lock_guard lock(sinkLock);
        sink = currentSink;
    }
    sink ? sink(level, text) : writeToTerminal(level, text);
}

LogSink setLogSink(LogSink sink) {
    std::lock_guard lock(sinkLock);
    auto before = std::exchange(currentSink, std::move(sink));
    return before ? before : writeToTerminal;
}
