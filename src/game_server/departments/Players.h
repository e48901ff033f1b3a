#pragma once

#include "departments/Department.h"

// Who plays, on which devices, and the copies of their states.
class Players : public Department {
public:
    explicit Players(GameServer& server);

    // The player who has sent a batch, or who signs in with it.
    GameServer::Player& speaker(const Json& batch);
    // The cookies tell a device which player it belongs to. That changes when the player has chosen the state
    // of another one.
    [[nodiscard]] Json cookies() const;
    [[nodiscard]] GameServer::Player& at(int id) { return m_state.players.at(id); }
    static std::string signatureOf(int id);
    // The player whose reports name him so; 0 until he has uploaded his state.
    [[nodiscard]] int whoReports(const std::string& backOfficeId) const;
    // A new player's id. It follows from the installation alone, so that a running game stays the same player
    // even if the server has forgotten everything.
    static int numberOf(std::string_view installation);

private:
    Json upload(const GameServer::Player& player, const Json& request);
    Json resolve(const GameServer::Player& player, const Json& request);

    struct State {
        std::map<int, GameServer::Player> players;
        // Ids of players, by installation and by proof of a sign-in.
        std::map<std::string, int> installs, signIns;
        RECORD(State, players, installs, signIns)
    };
    State m_state;
    int m_speaksFor = 0;
};
