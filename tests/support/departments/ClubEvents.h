#pragma once

#include "clubs/ClubDocuments.h"
#include "support/departments/Calendar.h"

// The lists of the club chest: what each member has brought. They show who is a member until the run ends, and stay as they
// are from then on; who has left before that gets one of his own, without a club. Keys that somebody won without a connection
// still count when they come.
class ClubEventOffice : public Department {
public:
    explicit ClubEventOffice(GameServer& server);

    void count(int player, int keys);  // that he has now
    void closeRuns();

private:
    struct Board {
        int id = 0, run = 0, club = 0;
        std::int64_t version = 0;
        std::string icon;
        bool closed = false;
        std::vector<Clubs::Player> members;
        RECORD(Board, id, run, club, version, icon, closed, members)
    };
    struct Count {
        int run = 0, keys = 0;
        RECORD(Count, run, keys)
    };
    struct State {
        std::map<int, Board> boards;
        std::map<int, Count> counts;             // as players told them last
        std::map<int, std::map<int, int>> keys;  // of each run, by players
        std::vector<int> closed;                 // runs
        RECORD(State, boards, counts, keys, closed)
    };
    Board& boardOf(int run, int club);
    Board& make(int run, int club);
    void close(const Calendar::Run& run);
    [[nodiscard]] int keysOf(const Board& board, const Clubs::Player& member) const;
    Json show(Board& board);

    GameServer& m_server;
    State m_state;
};
