#include "departments/Leagues.h"

#include "data/Digest.h"
#include "departments/Clubs.h"
#include "departments/Evenings.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr const char* names[] = {"Soup First", "Yuki", "Late Again", "Two Left Fins", "Bruno", "Kim 7",
    "Tide and Tea", "Bo", "Nana Nori", "Sandy Toes", "Captain Kelp", "One More Level", "Mara", "Paper Hat",
    "Olga", "Lemon Aid", "Third Coffee", "Ork", "Slow Wave", "Diego", "Pip Fan 12", "Night Bus", "Chiara",
    "Deck Chair", "Rui", "Wet Socks", "Half Past Ten", "Julie", "Sea Cucumber", "Theo"};

// How many points the best of the lowest league win, and by which part this grows from league to league.
struct Strength {
    double best, perLeague;
};
Strength strengthOf(Calendar::Kind kind) {
    switch (kind) {
    case Calendar::Kind::arena: return {60, 0};
    case Calendar::Kind::rainbow: return {230, 0.35};
    default: return {200, 0.35};
    }
}

}  // namespace

LeagueOffice::LeagueOffice(GameServer& server)
    : people(std::begin(names), std::end(names)), m_server(server) {
    server.keep("leagues", m_boards);
    server.on("RequestLBPlacement", [this](GameServer::Player&, const Json& request) {
        return place(request.value("playerId", 0), request);
    });
    server.on("RequestLB", [this](GameServer::Player&, const Json& request) {
        const auto board = m_boards.find(request.value("leaderboardId", 0));
        if (board == m_boards.end())
            return reply("ReplyLB", {{"st", 1}, {"er", "there is no such leaderboard"}});
        return show(board->second, request.value("version", std::int64_t{0}));
    });
}

// A player who has a list for this run stays in it; another one joins an open list of his league. Null if the
// run is over and he has none.
LeagueOffice::Board* LeagueOffice::boardOf(int player, const Calendar::Run& run) {
    const bool arena = run.kind == Calendar::Kind::arena;
    const int league = arena ? 0 : m_server.department<ClubOffice>()->world().player(player).league;
    Board* open = nullptr;
    for (auto& [id, board] : m_boards) {
        if (board.start != run.start || board.kind != static_cast<int>(run.kind)) continue;
        if (board.scores.contains(player)) return &board;
        if (board.league == league && static_cast<int>(board.scores.size()) < mostPlayers) open = &board;
    }
    if (m_server.utcMilliseconds() / 1000 >= run.end) return nullptr;
    if (open) return open;
    const int id = static_cast<int>(m_boards.size()) + 1;
    Board made{
        .id = id, .start = run.start, .end = run.end, .kind = static_cast<int>(run.kind), .league = league};
    return &(m_boards[id] = std::move(made));
}

Json LeagueOffice::place(int player, const Json& request) {
    const auto run = m_server.department<Calendar>()->runFrom(request.value("eventId", std::int64_t{0}));
    if (!run) return reply("ReplyLB", {{"st", 1}, {"er", "there is no such event"}});
    Board* const board = boardOf(player, *run);
    if (!board) return reply("ReplyLB", {{"st", 1}, {"er", "the event is over"}});
    const bool isOver = m_server.utcMilliseconds() / 1000 >= run->end;
    if (!isOver) board->scores[player] = request.value("score", 0);  // only what is heard by the end counts
    return show(*board, 0);
}

std::vector<LeagueOffice::Row> LeagueOffice::rowsOf(const Board& board) {
    std::vector<Row> rows;
    for (const auto& [player, score] : board.scores)
        rows.push_back({player, m_server.department<ClubOffice>()->world().player(player).name, score});
    const std::int64_t now = std::min(m_server.utcMilliseconds() / 1000, board.end);
    const Strength strength = strengthOf(static_cast<Calendar::Kind>(board.kind));
    for (int number = 0; static_cast<int>(rows.size()) < mostPlayers; ++number) {
        const std::string who = std::to_string(board.id) + " " + std::to_string(number);
        const double ambition = std::pow(Evenings::draw(who + " ambition"), 2.2);  // only a few play a lot
        const double all = strength.best * (1 + strength.perLeague * board.league) * (0.03 + 0.97 * ambition);
        const double played = Evenings::played(who, board.start, board.end, now);
        const std::size_t name = static_cast<std::size_t>(board.id * 11 + number * 7) % people.size();
        rows.push_back({board.id * 1000 + ClubWorld::firstOfPeople * 10 + number, people[name],
            static_cast<int>(all * played)});
    }
    return rows;
}

Json LeagueOffice::show(Board& board, std::int64_t version) {
    Json players = Json::array();
    for (const Row& row : rowsOf(board))
        players.push_back({{"i", row.id}, {"n", row.name}, {"s", row.score}});
    const std::size_t digest = murmur3(bytesOf(players.dump()), 1);
    if (board.version == 0 || digest != board.shown) ++board.version;
    board.shown = digest;
    if (version == board.version) return reply("ReplyLB", {{"lbdata", "{}"}});
    const Json document = {{"version", board.version}, {"id", board.id}, {"eventId", board.start},
        {"league", board.league}, {"upLeague", whoRise + 1}, {"downLeague", mostPlayers - whoFall},
        {"players", std::move(players)}};
    return reply("ReplyLB", {{"lbdata", document.dump()}});
}
