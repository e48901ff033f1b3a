/*
 * Keeps failures in a map that mirrors a JSON file in the writable folder. The constructor loads
 * the file and drops stale entries, and add() writes the whole map back at once, so a failure
 * outlives a restart.
 */
#include "content/FailedPacks.h"

#include "base/Log.h"

namespace {
constexpr std::string_view file = "failed_packs.json";
constexpr std::int64_t day = 86'400'000;
}  // namespace

FailedPacks::FailedPacks(const ContentServices& services) : m_services(services) {
    const std::optional<std::string> known = readTextFile(services.writable / file);
    if (!known) return;
    try {
        m_failures = readRecord<std::map<std::string, Failure>>(*known, file);
    } catch (const DataError& error) {
        logWarning("{}", error.what());
    }
    const std::int64_t now = services.clock.utcMilliseconds();
    // With abs, an entry dated a day or more ahead goes too. A clock that has been set back would
    // otherwise keep it for longer than a day.
    std::erase_if(m_failures, [now](const auto& one) { return std::abs(now - one.second.time) >= day; });
}

bool FailedPacks::isOfNoUse(const std::string& place) const {
    const auto failure = m_failures.find(place);
    return failure != m_failures.end() && failure->second.isOfNoUse;
}

bool FailedPacks::add(const std::string& place, bool isOfNoUse) {
    m_failures[place] = {m_services.clock.utcMilliseconds(), isOfNoUse};
    return save();
}

bool FailedPacks::save() const { return replaceFile(m_services.writable / file, writeRecord(m_failures)); }
