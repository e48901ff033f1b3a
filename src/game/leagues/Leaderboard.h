#pragma once

#include "data/Record.h"

#include <optional>
#include <string>
#include <vector>

// A list of players who compete in an event, as the game server tells it.
struct Leaderboard {
    // The server's answer when the game has the newest list already.
    static constexpr std::string_view SameLB = "{}";
    static constexpr int highestLeague = 6;

    struct Player {
        int id = 0;
        std::string name;
        int score = 0, fitness = 0;
        // Servers write the fields of a player by short names or by full ones.
        static constexpr auto record() {
            using P = Player;
            return fields(field(&P::id, "i"), field(&P::id, "id"), field(&P::name, "n"),
                field(&P::name, "name"), field(&P::score, "s"), field(&P::score, "score"),
                field(&P::fitness, "f"), field(&P::fitness, "fitness"));
        }
    };

    std::int64_t version = 0;
    int id = 0;
    std::int64_t eventId = 0;
    int type = 0, subtype = 0;
    int league = 0;
    int levelTier = 0, scoreTier = 0;
    int upLeague = 0, downLeague = 0;  // players before place `upLeague` rise, those behind `downLeague` fall
    std::optional<std::vector<Player>> players;
    RECORD(Leaderboard, version, id, eventId, type, subtype, league, levelTier, scoreTier, upLeague,
        downLeague, players)

    [[nodiscard]] bool rises(int place) const {
        return league < highestLeague && place >= 1 && place < upLeague;
    }
    [[nodiscard]] bool falls(int place) const { return league >= 1 && place > downLeague; }
};

struct TournamentPlayer {
    Leaderboard::Player player;
    int place;  // from 1; players with equal scores share a place
};

// The list in its order, and where the player is in it.
struct Ranking {
    enum class Order { byScore, asGiven };
    Ranking() = default;
    Ranking(std::vector<Leaderboard::Player> players, int myId, Order order = Order::byScore);

    std::vector<TournamentPlayer> rows;
    std::optional<std::size_t> owner;  // the player's row; none when he isn't in the list
    [[nodiscard]] int ownerPlace() const { return owner ? rows[*owner].place : 0; }
};

// What a finished list means for the player's league.
struct LeagueStatus {
    int m_place = -1;  // -1: unknown
    int m_league = 0;
    bool m_up = false, m_down = false;

    [[nodiscard]] int next() const { return m_league + (m_up ? 1 : m_down ? -1 : 0); }
    [[nodiscard]] bool moves() const {
        return next() != m_league && next() >= 0 && next() <= Leaderboard::highestLeague;
    }
};

enum class LeagueIndex { Bronze, Silver, Gold, Platinum, Diamond, Master, Grandmaster };

namespace LeagueManager {
std::string getLeagueName(int league);  // in the player's language; empty when there is no such league
}
