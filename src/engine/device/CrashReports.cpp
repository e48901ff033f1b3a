#include "device/CrashReports.h"

#include "base/Log.h"

#include <fstream>

namespace {
constexpr std::size_t keptLines = 64;
}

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

    std::error_code none;
    const bool full = std::filesystem::file_size(m_file, none) + report.size() > m_largest && !none;
    if (full) std::filesystem::rename(m_file, m_file.string() + ".old", none);
    std::ofstream(m_file, std::ios::app) << report;
}
