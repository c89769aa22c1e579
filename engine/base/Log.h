#pragma once
#include <fmt/core.h>
#include <functional>
#include <string>
#include <string_view>

// The engine's log, for any thread. What is written goes to the sink; without one, warnings and errors go to stderr.
enum class LogLevel { Info, Warning, Error };
using LogSink = std::function<void(LogLevel, std::string_view)>;

void writeLog(LogLevel level, std::string_view text);
LogSink setLogSink(LogSink sink); // hands back the one before

template <class... Args> void logInfo(fmt::format_string<Args...> text, Args&&... args) {
    writeLog(LogLevel::Info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args> void logWarning(fmt::format_string<Args...> text, Args&&... args) {
    writeLog(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args> void logError(fmt::format_string<Args...> text, Args&&... args) {
    writeLog(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
}
