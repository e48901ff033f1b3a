#include "database/FirstLevels.h"

#include <algorithm>

bool FirstLevels::areLacking() const {
    if (!m_levels.PrefetchDbNames()) return m_ownServer;
    const std::vector<std::string> there = m_levels.GetDatabases();
    if (!m_ownServer) return there.empty();
    return std::ranges::find(there, LevelsDb::ProductionDb) == there.end() ||
           m_levels.GetLastPublishId() == -1;
}

bool FirstLevels::bring() {
    if (!areLacking()) return true;
    const std::optional<Bytes> zip = readFile(m_shipped / "levels.zip");
    const auto version = numberFrom<int>(readTextFile(m_shipped / "levels_version.txt").value_or(""));
    return zip && version && m_levels.CreateDbFromPack(*zip, *version, LevelsDb::ProductionDb);
}

// Tries again to copy the levels when the server's message has changed. A server without levels says that
// there is no such database. While the server can't be reached there is no message, and nothing is tried,
// because that would take long.
void FirstLevels::follow() {
    const std::string said = m_levels.silence().cause;
    if (std::exchange(m_lastSaid, said) != said && !said.empty()) bring();
}
