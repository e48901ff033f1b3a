#include "departments/ClubEvents.h"

#include "departments/Clubs.h"
#include "departments/Evenings.h"

#include <algorithm>
#include <cmath>

// A kind of event: the request for its list, the member with its points, and how many points the most eager
// people reach.
struct ClubEventOffice::Kind {
    Calendar::Kind kind;
    const char *request, *points;
    double best;
    bool rivals = true;
};
const ClubEventOffice::Kind ClubEventOffice::kinds[] = {
    {Calendar::Kind::clubChest, "RequestClubLeaderboard", "keys", 70, false},
    {Calendar::Kind::relics, "RequestCVCLeaderboard", "relics", 24},
    {Calendar::Kind::flowers, "RequestFlowerCVCLeaderboard", "flowerPoints", 110},
    {Calendar::Kind::seashells, "RequestSeashellCVCLeaderboard", "seashells", 18},
};

const ClubEventOffice::Kind* ClubEventOffice::kindOf(Calendar::Kind kind) {
    const auto* row = std::ranges::find(kinds, kind, &Kind::kind);
    return row == std::end(kinds) ? nullptr : row;
}

ClubEventOffice::ClubEventOffice(GameServer& server) : m_server(server) {
    server.keep("clubEvents", m_state);
    for (const Kind& kind : kinds)
        server.on(kind.request, [this](GameServer::Player&, const Json& request) { return answer(request); });
}

Json ClubEventOffice::answer(const Json& request) {
    closeRuns();
    const int id = request.value("leaderboardId", 0), club = request.value("clubId", 0);
    if (const auto known = m_state.boards.find(id); known != m_state.boards.end()) return show(known->second);
    const bool exists = m_server.department<ClubOffice>()->world().state.houses.contains(club);
    const auto run = m_server.department<Calendar>()->runFrom(request.value("eventId", std::int64_t{0}));
    if (!exists || !run) return reply("ReplyClubLeaderboard", {{"st", 1}, {"er", "there is no such list"}});
    count(request.value("playerId", 0), request);
    return show(boardOf(static_cast<int>(run->start), club));
}

// ---- What players bring -------------------------------------------------------------------------

void ClubEventOffice::count(int player, const Json& told) {
    for (const Kind& kind : kinds) {
        if (!told.contains(kind.points)) continue;
        Gains now{.relics = told.value("relics", Clubs::Relics{}), .flowers = told.value("flowers", 0)};
        if (kind.kind != Calendar::Kind::relics)
            now.points = told.value(kind.points, 0);
        else
            for (const int each : now.relics) now.points += each;
        count(kind, player, now);
    }
}

// Games tell how many points they have, but not in which run. If a game has fewer points than before, its
// next run has begun.
void ClubEventOffice::count(const Kind& kind, int player, const Gains& now) {
    Count& known = m_state.counts[static_cast<int>(kind.kind)][player];
    if (now.points <= 0) known.run = 0;
    if (now.points > 0 && (known.run == 0 || now.points < known.points)) {
        const std::int64_t time = m_server.utcMilliseconds() / 1000;
        for (const Calendar::Run& run : m_server.department<Calendar>()->runsAround(time))
            if (run.kind == kind.kind && run.start <= time) known.run = static_cast<int>(run.start);
    }
    known.points = now.points;
    if (known.run != 0) m_state.gains[known.run][player] = now;
}

ClubEventOffice::Gains ClubEventOffice::gainsOf(const Calendar::Run& run, const Clubs::Player& member) const {
    if (ClubWorld::isPlayer(member.id)) {
        const auto gains = m_state.gains.find(static_cast<int>(run.start));
        if (gains == m_state.gains.end()) return {};
        const auto found = gains->second.find(member.id);
        return found == gains->second.end() ? Gains() : found->second;
    }
    if (peopleRest) return {};
    const std::string who = std::to_string(run.start) + " " + std::to_string(member.id);
    const double all = kindOf(run.kind)->best * std::pow(Evenings::draw(who + " ambition"), 2.2);
    const std::int64_t now = std::min(m_server.utcMilliseconds() / 1000, run.end);
    Gains gains{.points = static_cast<int>(all * Evenings::played(who, run.start, run.end, now))};
    gains.relics = {gains.points * 6 / 10, gains.points * 2 / 10, gains.points / 10, 0};
    gains.relics[3] = gains.points - gains.relics[0] - gains.relics[1] - gains.relics[2];
    gains.flowers = static_cast<int>(6 * Evenings::draw(who + " flowers"));
    return gains;
}

std::vector<ClubEventOffice::Rival> ClubEventOffice::rivalsOf(const Calendar::Run& run) const {
    std::vector<Rival> rivals;
    if (!kindOf(run.kind)->rivals) return rivals;
    for (const auto& [id, house] : m_server.department<ClubOffice>()->world().state.houses) {
        Rival rival{.id = id, .icon = house.club.icon, .name = house.club.name};
        for (const Clubs::Player& member : *house.club.players) {
            const Gains gains = gainsOf(run, member);
            rival.gains.points += gains.points;
            for (std::size_t i = 0; i < gains.relics.size(); ++i) rival.gains.relics[i] += gains.relics[i];
        }
        rivals.push_back(std::move(rival));
    }
    return rivals;
}

// ---- Lists --------------------------------------------------------------------------------------

ClubEventOffice::Board& ClubEventOffice::make(int run, int club) {
    const int id = static_cast<int>(m_state.boards.size()) + 1;
    return m_state.boards[id] = {.id = id, .run = run, .club = club};
}

ClubEventOffice::Board& ClubEventOffice::boardOf(int run, int club) {
    for (auto& [id, board] : m_state.boards)
        if (board.run == run && board.club == club) return board;
    Board& made = make(run, club);
    ClubWorld::House& house = m_server.department<ClubOffice>()->world().state.houses.at(club);
    house.club.events.push_back({.eventId = run, .clubId = club, .leaderboardId = made.id});
    ClubWorld::changed(house);
    return made;
}

void ClubEventOffice::closeRuns() {
    const std::int64_t now = m_server.utcMilliseconds() / 1000;
    for (const Calendar::Run& run : m_server.department<Calendar>()->runsAround(now)) {
        const int start = static_cast<int>(run.start);
        if (!kindOf(run.kind) || run.end > now || !m_state.gains.contains(start) ||
            std::ranges::find(m_state.closed, start) != m_state.closed.end())
            continue;
        m_state.closed.push_back(start);
        close(run);
    }
}

void ClubEventOffice::close(const Calendar::Run& run) {
    ClubWorld& world = m_server.department<ClubOffice>()->world();
    const int start = static_cast<int>(run.start);
    const std::vector<Rival> rivals = rivalsOf(run);
    for (const auto& [player, gains] : m_state.gains[start]) {
        const ClubWorld::House* house = world.houseOf(player);
        if (!house && kindOf(run.kind)->rivals) continue;
        Board& board = house ? boardOf(start, house->club.id) : make(start, Clubs::noClub);
        if (!std::exchange(board.closed, true)) {
            board.icon = house ? house->club.icon : "";
            board.name = house ? house->club.name : "";
            board.rivals = rivals;
            board.members =
                house ? *house->club.players
                      : std::vector<Clubs::Player>{{.id = player, .name = world.player(player).name}};
        }
        world.player(player).events.push_back(
            {.eventId = start, .clubId = board.club, .leaderboardId = board.id});
        ClubWorld::changed(world.player(player));
    }
}

Json ClubEventOffice::show(Board& board) {
    const auto run = m_server.department<Calendar>()->runFrom(board.run);
    if (!run) return reply("ReplyClubLeaderboard", {{"st", 1}, {"er", "there is no such event"}});
    if (!board.closed) {
        const auto& houses = m_server.department<ClubOffice>()->world().state.houses;
        if (const auto house = houses.find(board.club); house != houses.end()) {
            board.icon = house->second.club.icon;
            board.name = house->second.club.name;
            board.members = *house->second.club.players;
        }
        board.rivals = rivalsOf(*run);
    }
    const Kind& kind = *kindOf(run->kind);
    const auto write = [&kind](Json row, const Gains& gains) {
        if (kind.kind == Calendar::Kind::relics)
            row["relics"] = gains.relics;
        else
            row[kind.points] = gains.points;
        if (kind.kind == Calendar::Kind::flowers) row["flowers"] = gains.flowers;
        return std::pair(gains.points, std::move(row));
    };
    const auto bestFirst = [](std::vector<std::pair<int, Json>> rows) {
        std::ranges::stable_sort(rows, std::greater(), &std::pair<int, Json>::first);
        Json list = Json::array();
        for (auto& row : rows) list.push_back(std::move(row.second));
        return list;
    };
    std::vector<std::pair<int, Json>> players, clubs;
    for (const Clubs::Player& member : board.members)
        players.push_back(write({{"id", member.id}, {"name", member.name},
                                    {"role", static_cast<int>(member.role)}, {"league", member.league}},
            gainsOf(*run, member)));
    for (const Rival& rival : board.rivals)
        clubs.push_back(write({{"id", rival.id}, {"icon", rival.icon}, {"name", rival.name}}, rival.gains));
    const Json document = {{"id", board.id}, {"version", ++board.version}, {"clubId", board.club},
        {"eventId", board.run}, {"icon", board.icon}, {"name", board.name},
        {"players", bestFirst(std::move(players))}, {"clubs", bestFirst(std::move(clubs))}};
    return reply("ReplyClubLeaderboard", {{"leaderboard", document.dump()}});
}
