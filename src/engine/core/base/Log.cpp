#include "base/Log.h"

#include <cstdio>
#include <map>
#include <mutex>

namespace {

struct Sinks {
    std::recursive_mutex mutex;  // a sink may log
    std::map<int, LogSink> all;
    int next = 1;
    LogLevel console = LogLevel::info;
};

Sinks& sinks() {
    static Sinks instance;
    return instance;
}

constexpr const char* levelNames[] = {"debug", "info", "warning", "error"};

}  // namespace

int addLogSink(LogSink sink) {
    const std::lock_guard lock(sinks().mutex);
    sinks().all.emplace(sinks().next, std::move(sink));
    return sinks().next++;
}

void removeLogSink(int place) {
    const std::lock_guard lock(sinks().mutex);
    sinks().all.erase(place);
}

void setConsoleLogLevel(LogLevel least) {
    const std::lock_guard lock(sinks().mutex);
    sinks().console = least;
}

void writeLog(LogLevel level, const std::string& message) {
    const std::lock_guard lock(sinks().mutex);
    if (level >= sinks().console)
        std::fprintf(stderr, "%s: %s\n", levelNames[static_cast<int>(level)], message.c_str());
    const std::map<int, LogSink> now = sinks().all;
    for (const auto& [place, sink] : now) sink(level, message);
}
