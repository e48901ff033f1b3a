#pragma once

#include "SqlConnection.h"

#include <chrono>
#include <optional>

// The right to publish. Of all programs that share a database only one has it at a time. It ends with this
// object or its program, or when the server hasn't heard from this machine for a minute: so call `lasts` now
// and then.
class PublishingTurn {
public:
    PublishingTurn(DatabaseServer server, std::string database)
        : m_server(std::move(server)), m_database(std::move(database)) {}

    // `unknown`: the server doesn't answer. This is logged, and all later answers are the same.
    enum class Whose { ours, others, unknown };
    Whose ask();   // takes the turn where it is free
    bool lasts();  // whether the turn is still ours; asks the server only every few seconds

private:
    using Clock = std::chrono::steady_clock;
    const DatabaseServer m_server;
    const std::string m_database;
    std::optional<SqlConnection> m_sql;  // closing it gives the turn back
    bool m_lost = false;
    Clock::time_point m_asked;
};
