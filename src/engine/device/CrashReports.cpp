#include "device/CrashReports.h"

#include "base/Log.h"

#include <fstream>

namespace {
constexpr std::size_t keptLines = 64;
}

void LocalCrashReports::log(std::string_view line) {
    logInfo("{}", line);
    lines_.emplace_back(line);
    if (lines_.size() > keptLines) lines_.pop_front();
}

void LocalCrashReports::setKey(std::string_view name, std::string_view value) {
    keys_[std::string(name)] = value;
}

void LocalCrashReports::reportException(std::string_view message) {
    logWarning("reported: {}", message);
    std::string report = fmt::format("== {}\n", message);
    for (const auto& [name, value] : keys_) report += fmt::format("{}: {}\n", name, value);
    for (const std::string& line : lines_) report += fmt::format("  {}\n", line);

    std::error_code none;
    const bool full = std::filesystem::file_size(file_, none) + report.size() > largest_ && !none;
    if (full) std::filesystem::rename(file_, file_.string() + ".old", none);
    std::ofstream(file_, std::ios::app) << report;
}
