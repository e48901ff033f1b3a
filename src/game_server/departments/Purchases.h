#pragma once

#include "departments/Department.h"

// Counts what was bought, so that it is granted once, and remembers who has paid: some offers are for those
// who never have.
class Purchases : public Department {
public:
    explicit Purchases(GameServer& server);

private:
    Json report(const GameServer::Player& buyer, const Json& transaction);

    GameServer& m_server;
    std::vector<std::string> m_granted;
    std::map<int, Json> m_deposits;  // lists of deposits, by player
};
