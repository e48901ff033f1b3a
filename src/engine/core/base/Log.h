#pragma once

#include <fmt/format.h>

#include <functional>
#include <string>
#include <string_view>

enum class LogLevel { debug, info, warning, error };

// Takes every message, from any thread; never called by two threads at once.
using LogSink = std::function<void(LogLevel, const std::string&)>;

// Returns a number by which the sink can be removed. Without any sink, messages from info up go to
// standard error.
int addLogSink(LogSink sink);
void removeLogSink(int place);
void setConsoleLogLevel(LogLevel least);

void writeLog(LogLevel level, const std::string& message);

template <class... Args>
void logDebug(fmt::format_string<Args...> text, Args&&... args) {
    writeLog(LogLevel::debug, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void logInfo(fmt::format_string<Args...> text, Args&&... args) {
    writeLog(LogLevel::info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void logWarning(fmt::format_string<Args...> text, Args&&... args) {
    writeLog(LogLevel::warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void logError(fmt::format_string<Args...> text, Args&&... args) {
    writeLog(LogLevel::error, fmt::format(text, std::forward<Args>(args)...));
}
