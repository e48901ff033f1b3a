#include "device/CrashReports.h"

#include "base/Log.h"
#include "base/Secrets.h"
#include "data/Json.h"
#include "time/Worker.h"

#include <fstream>

namespace {

constexpr std::size_t keptLines = 64;

void append(const Path& file, std::size_t largest, const std::string& report) {
    const std::string text = withoutSecrets(report);
    std::error_code none;
    const bool full = std::filesystem::file_size(file, none) + text.size() > largest && !none;
    if (full) std::filesystem::rename(file, file.string() + ".old", none);
    std::ofstream(file, std::ios::app) << text;
}

}  // namespace

void LocalCrashReports::log(std::string_view line) {
    logInfo("{}", line);
    m_lines.emplace_back(line);
    if (m_lines.size() > keptLines) m_lines.pop_front();
}

void LocalCrashReports::setKey(std::string_view name, std::string_view value) {
    m_keys[std::string(name)] = value;
}

void LocalCrashReports::reportException(std::string_view message) {
    logWarning("reported: {}", message);
    std::string report = fmt::format("== {}\n", message);
    for (const auto& [name, value] : m_keys) report += fmt::format("{}: {}\n", name, value);
    for (const std::string& line : m_lines) report += fmt::format("  {}\n", line);

    append(m_file, m_largest, report);
}

void LocalCrashReports::logEvent(std::string_view name, const std::vector<Parameter>& parameters) {
    Json line = {{"event", name}};
    for (const Parameter& each : parameters)
        std::visit([&](const auto& value) { line[each.name] = value; }, each.value);
    auto write = [file = Path(m_file).replace_filename("events.log"), largest = m_largest,
                     text = line.dump(-1, ' ', false, Json::error_handler_t::replace) + "\n"] {
        append(file, largest, text);
    };
    if (m_worker)
        m_worker->start(std::move(write));
    else
        write();
}
