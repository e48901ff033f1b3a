#pragma once

#include "clubs/ClubDocuments.h"
#include "support/departments/Calendar.h"

// The lists of events that clubs play: what each member has brought and, where clubs compete, what each club has. They show who
// is a member until the run ends, and stay as they are from then on; of the club chest, who has left before that gets one of his
// own, without a club. What somebody won without a connection still counts when it comes.
class ClubEventOffice : public Department {
public:
    explicit ClubEventOffice(GameServer& server);

    void count(int player, const Json& told);  // what he has now, as requests tell it
    void closeRuns();
    bool peopleRest = false;  // only players bring something

private:
    struct Gains {
        int points = 0;  // keys, flower points, seashells; of relics how many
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
        std::map<int, std::map<int, Count>> counts;  // of each kind, as players told them last
        std::map<int, std::map<int, Gains>> gains;   // of each run, by players
        std::vector<int> closed;                     // runs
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
