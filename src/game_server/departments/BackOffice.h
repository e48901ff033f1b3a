#pragma once

#include "departments/Department.h"

#include <set>

// Receives what a game reports about its player, and tells each record as a line to read. A record that comes
// again counts once.
class BackOffice : public Department {
public:
    explicit BackOffice(GameServer& server);

    // The settings that a game needs for reporting to this server.
    static constexpr const char* salt = "saltY";
    [[nodiscard]] static std::string token();
    [[nodiscard]] std::string url() const { return m_server.url() + "api_v2/postEvents"; }

    // Faults for the next answers. Each batch uses up one fault, but its records are kept all the same.
    enum class Fault { none, status500, hang, noJson, noAnswers, halfOfThem, moreThanAsked, rejects };
    void fail(std::initializer_list<Fault> faults) { m_faults.insert(m_faults.end(), faults); }

    // All records, in the order in which they came.
    [[nodiscard]] const std::vector<Json>& events() const { return m_state.events; }
    [[nodiscard]] int batches() const { return m_batches; }
    // A record as a line to read: "PROGRESS_FINISH    level 3 (12), try 1: won, 4 moves left, ..."
    [[nodiscard]] static std::string line(const Json& event);
    std::function<void(const Json&)> onEvent = [](const Json&) {};

private:
    LoopbackServer::Reply take(const LoopbackServer::Request& request);
    [[nodiscard]] bool knowsUs(const LoopbackServer::Request& request) const;

    struct State {
        std::vector<Json> events;
        std::set<std::string> seen;
    };
    GameServer& m_server;
    State m_state;
    std::deque<Fault> m_faults;
    int m_batches = 0;
};
