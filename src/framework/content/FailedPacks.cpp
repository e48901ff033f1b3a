#include "content/FailedPacks.h"

#include "base/Log.h"
#include "data/Record.h"

namespace {
constexpr std::string_view file = "failed_packs.json";
constexpr std::int64_t day = 86'400'000;
}  // namespace

FailedPacks::FailedPacks(const ContentServices& services) : m_services(services) {
    const std::optional<std::string> known = readTextFile(services.writable / file);
    if (!known) return;
    try {
        m_times = readRecord<std::map<std::string, std::int64_t>>(*known, file);
    } catch (const DataError& error) {
        logWarning("{}", error.what());
    }
    const std::int64_t now = services.clock.utcMilliseconds();
    std::erase_if(m_times, [now](const auto& one) { return std::abs(now - one.second) >= day; });
}

bool FailedPacks::add(const std::string& place) {
    m_times[place] = m_services.clock.utcMilliseconds();
    return save();
}

bool FailedPacks::save() const { return replaceFile(m_services.writable / file, writeRecord(m_times)); }
