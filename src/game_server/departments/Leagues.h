#pragma once

#include "departments/Calendar.h"

// Lists of competitors for events that everybody plays alone. Players of one league who play the same run
// meet in a list. Made-up people fill it up and score as people do: most a little, some a lot, nearly all in
// the evening.
class LeagueOffice : public Department {
public:
    static constexpr int mostPlayers = 20, whoRise = 5, whoFall = 5;

    explicit LeagueOffice(GameServer& server);
    std::vector<std::string> people;  // names for the made-up people

    struct Row {
        int id = 0;
        std::string name;
        int score = 0;
        bool operator==(const Row&) const = default;
    };

private:
    struct Board {
        int id = 0;
        std::int64_t version = 0;
        std::int64_t start = 0, end = 0;
        int kind = 0, league = 0;
        std::map<int, int> scores;  // by player
        std::size_t shown = 0;      // a digest of the rows of this version
        RECORD(Board, id, version, start, end, kind, league, scores, shown)
    };
    Json place(int player, const Json& request);
    Json show(Board& board, std::int64_t version);
    Board* boardOf(int player, const Calendar::Run& run);
    [[nodiscard]] std::vector<Row> rowsOf(const Board& board);

    GameServer& m_server;
    std::map<int, Board> m_boards;
};
