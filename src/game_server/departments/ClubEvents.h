#pragma once

#include "clubs/ClubDocuments.h"
#include "departments/Calendar.h"

// Keeps the lists of the events that clubs play: what each member has brought and, where clubs compete, what
// each club has. Until a run ends, its list shows the present members; then it stays as it is. Whoever has
// left his club before the end of a club chest gets a list of his own, without a club. What somebody won
// without a connection still counts when his game tells it later.
class ClubEventOffice : public Department {
public:
    explicit ClubEventOffice(GameServer& server);

    void count(int player, const Json& told);  // notes what a player has now, as his request tells it
    void closeRuns();
    bool peopleRest = false;  // if true, the made-up people bring nothing

private:
    struct Gains {
        int points = 0;  // keys, flower points or seashells, or the number of relics
        Clubs::Relics relics{};
        int flowers = 0;
        RECORD(Gains, points, relics, flowers)
    };
    struct Rival {
        int id = 0;
        std::string icon, name;
        Gains gains;
        RECORD(Rival, id, icon, name, gains)
    };
    struct Board {
        int id = 0, run = 0, club = 0;
        std::int64_t version = 0;
        std::string icon, name;
        bool closed = false;
        std::vector<Clubs::Player> members;
        std::vector<Rival> rivals;
        RECORD(Board, id, run, club, version, icon, name, closed, members, rivals)
    };
    struct Count {
        int run = 0, points = 0;
        RECORD(Count, run, points)
    };
    struct State {
        std::map<int, Board> boards;
        std::map<int, std::map<int, Count>> counts;  // what games told last, by kind and player
        std::map<int, std::map<int, Gains>> gains;   // by run and player
        std::vector<int> closed;                     // runs that are over
        RECORD(State, boards, counts, gains, closed)
    };
    struct Kind;
    static const Kind kinds[];
    static const Kind* kindOf(Calendar::Kind kind);

    Json answer(const Json& request);
    void count(const Kind& kind, int player, const Gains& now);
    Board& boardOf(int run, int club);
    Board& make(int run, int club);
    void close(const Calendar::Run& run);
    [[nodiscard]] Gains gainsOf(const Calendar::Run& run, const Clubs::Player& member) const;
    [[nodiscard]] std::vector<Rival> rivalsOf(const Calendar::Run& run) const;
    Json show(Board& board);

    GameServer& m_server;
    State m_state;
};
