#pragma once

#include "SqlConnection.h"

#include <chrono>
#include <optional>

// The turn to publish, which only one of all who share a database has. It is free again when
// this object ends, its program dies, or nothing is heard of its machine for a minute: so
// ask now and then.
class PublishingTurn {
public:
    PublishingTurn(DatabaseServer server, std::string database)
        : m_server(std::move(server)), m_database(std::move(database)) {}

    enum class Whose { ours, others, unknown };  // unknown for good, and logged: the server doesn't answer
    Whose ask();                                 // takes the turn where it is free
    bool lasts();  // whether it is still ours; may be called often, and asks every few seconds

private:
    using Clock = std::chrono::steady_clock;
    const DatabaseServer m_server;
    const std::string m_database;
    std::optional<SqlConnection> m_sql;  // its end gives the turn back
    bool m_lost = false;
    Clock::time_point m_asked;
};
