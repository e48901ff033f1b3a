#pragma once

#include "support/departments/Department.h"

// Who plays, on which devices, and the copies of their states.
class Players : public Department {
public:
    explicit Players(GameServer& server);

    // The player who sends a batch, or signs in with it.
    GameServer::Player& speaker(const Json& batch);
    // These tell a device for which player it speaks from now on. That changes when its player has
    // chosen another one's state.
    [[nodiscard]] Json cookies() const;
    [[nodiscard]] GameServer::Player& at(int id) { return m_state.players.at(id); }
    static std::string signatureOf(int id);
    // A new player's id. It follows from the installation alone, so that a running game stays the
    // same player even if the server has forgotten everything.
    static int numberOf(std::string_view installation);

private:
    Json upload(const GameServer::Player& player, const Json& request);
    Json resolve(const GameServer::Player& player, const Json& request);

    struct State {
        std::map<int, GameServer::Player> players;
        // Players by installation, and by the proof of where they signed in.
        std::map<std::string, int> installs, signIns;
        RECORD(State, players, installs, signIns)
    };
    State m_state;
    int m_speaksFor = 0;
};
