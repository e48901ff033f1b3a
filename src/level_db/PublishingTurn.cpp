#include "PublishingTurn.h"

#include "base/Log.h"

PublishingTurn::Whose PublishingTurn::ask() {
    if (m_lost) return Whose::unknown;
    try {
        if (!m_sql) {
            m_sql.emplace(m_server, m_database);
            m_sql->run("SET SESSION wait_timeout = 60");
        }
        m_asked = Clock::now();
        const SqlRow taken = m_sql->runForRow("SELECT GET_LOCK(?, 0)", m_database + ".publishing");
        return taken.number(0) == 1 ? Whose::ours : Whose::others;
    } catch (const DatabaseError& error) {
        logError("{}", error.what());
        m_lost = true;
        return Whose::unknown;
    }
}

bool PublishingTurn::lasts() {
    constexpr std::chrono::seconds rarely{5};
    return !m_lost && (Clock::now() - m_asked < rarely || ask() == Whose::ours);
}
