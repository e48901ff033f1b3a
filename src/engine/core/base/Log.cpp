#include "base/Log.h"

#include "base/Secrets.h"

#include <cstdio>
#include <map>
#include <mutex>
#include <set>

namespace {

struct Sinks {
    std::recursive_mutex mutex;  // a sink may log
    std::map<int, LogSink> all;
    int next = 1;
    LogLevel console = LogLevel::info;
    std::set<std::string> secrets;
};

// Never destroyed, since another thread may still log while the program ends.
Sinks& sinks() {
    static Sinks& all = *new Sinks;
    return all;
}

constexpr const char* levelNames[] = {"debug", "info", "warning", "error"};

// Messages quote what servers have answered, and a terminal would obey the control codes in it: those of
// ASCII, and those from U+0080 on, which UTF-8 writes as C2 80 to C2 9F.
std::string withoutControls(std::string text) {
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (byte(i) == 0xC2 && i + 1 < text.size() && byte(i + 1) >= 0x80 && byte(i + 1) < 0xA0)
            text[i] = text[i + 1] = '?';
        if ((byte(i) < ' ' && text[i] != '\n' && text[i] != '\t') || byte(i) == 0x7F) text[i] = '?';
    }
    return text;
}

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

void keepOutOfLogs(const std::string& secret) {
    const std::lock_guard lock(sinks().mutex);
    if (!secret.empty()) sinks().secrets.insert(secret);
}

std::string withoutSecrets(std::string text) {
    const std::lock_guard lock(sinks().mutex);
    for (const std::string& secret : sinks().secrets) text = withoutSecrets(std::move(text), {secret});
    return text;
}

void writeLog(LogLevel level, const std::string& text) {
    const std::lock_guard lock(sinks().mutex);
    const std::string message = withoutControls(withoutSecrets(text));
    if (level >= sinks().console)
        std::fprintf(stderr, "%s: %s\n", levelNames[static_cast<int>(level)], message.c_str());
    const std::map<int, LogSink> now = sinks().all;
    for (const auto& [place, sink] : now) sink(level, message);
}
