#include "support/departments/ClubEvents.h"

#include "support/departments/Clubs.h"
#include "support/departments/Evenings.h"

#include <algorithm>
#include <cmath>

ClubEventOffice::ClubEventOffice(GameServer& server) : m_server(server) {
    server.keep("clubEvents", m_state);
    server.on("RequestClubLeaderboard", [this](GameServer::Player&, const Json& request) {
        closeRuns();
        const int id = request.value("leaderboardId", 0), club = request.value("clubId", 0);
        if (const auto known = m_state.boards.find(id); known != m_state.boards.end())
            return show(known->second);
        const bool exists = m_server.department<ClubOffice>()->world().state.houses.contains(club);
        const auto run = m_server.department<Calendar>()->runFrom(request.value("eventId", std::int64_t{0}));
        if (!exists || !run)
            return reply("ReplyClubLeaderboard", {{"st", 1}, {"er", "there is no such list"}});
        count(request.value("playerId", 0), request.value("keys", 0));
        return show(boardOf(static_cast<int>(run->start), club));
    });
}

// Games tell how many keys they have, and not of which run: those of the next one begin at none.
void ClubEventOffice::count(int player, int keys) {
    Count& known = m_state.counts[player];
    if (keys <= 0) known.run = 0;
    if (keys > 0 && (known.run == 0 || keys < known.keys)) {
        const std::int64_t now = m_server.utcMilliseconds() / 1000;
        for (const Calendar::Run& run : m_server.department<Calendar>()->runsAround(now))
            if (run.kind == Calendar::Kind::clubChest && run.start <= now)
                known.run = static_cast<int>(run.start);
    }
    known.keys = keys;
    if (known.run != 0) m_state.keys[known.run][player] = keys;
}

// ---- Lists -----------------------------------------------------------------------------------------------------------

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
        if (run.kind != Calendar::Kind::clubChest || run.end > now || !m_state.keys.contains(start) ||
            std::ranges::find(m_state.closed, start) != m_state.closed.end())
            continue;
        m_state.closed.push_back(start);
        close(run);
    }
}

void ClubEventOffice::close(const Calendar::Run& run) {
    ClubWorld& world = m_server.department<ClubOffice>()->world();
    const int start = static_cast<int>(run.start);
    for (const auto& [player, keys] : m_state.keys[start]) {
        const ClubWorld::House* house = world.houseOf(player);
        Board& board = house ? boardOf(start, house->club.id) : make(start, Clubs::noClub);
        if (!std::exchange(board.closed, true)) {
            board.icon = house ? house->club.icon : "";
            board.members =
                house ? *house->club.players
                      : std::vector<Clubs::Player>{{.id = player, .name = world.player(player).name}};
        }
        world.player(player).events.push_back(
            {.eventId = start, .clubId = board.club, .leaderboardId = board.id});
        ClubWorld::changed(world.player(player));
    }
}

int ClubEventOffice::keysOf(const Board& board, const Clubs::Player& member) const {
    if (member.id < ClubWorld::firstOfPeople) {
        const auto run = m_state.keys.find(board.run);
        if (run == m_state.keys.end()) return 0;
        const auto keys = run->second.find(member.id);
        return keys == run->second.end() ? 0 : keys->second;
    }
    constexpr double best = 70;
    const auto run = m_server.department<Calendar>()->runFrom(board.run);
    const std::string who = std::to_string(board.run) + " " + std::to_string(member.id);
    const double all = best * std::pow(Evenings::draw(who + " ambition"), 2.2);  // few have much
    const std::int64_t now = std::min(m_server.utcMilliseconds() / 1000, run ? run->end : 0);
    return run ? static_cast<int>(all * Evenings::played(who, run->start, run->end, now)) : 0;
}

Json ClubEventOffice::show(Board& board) {
    if (!board.closed) {
        const auto& houses = m_server.department<ClubOffice>()->world().state.houses;
        if (const auto house = houses.find(board.club); house != houses.end()) {
            board.icon = house->second.club.icon;
            board.members = *house->second.club.players;
        }
    }
    Json players = Json::array();
    for (const Clubs::Player& member : board.members)
        players.push_back({{"id", member.id}, {"name", member.name}, {"keys", keysOf(board, member)},
            {"role", static_cast<int>(member.role)}});
    const Json document = {{"id", board.id}, {"version", ++board.version}, {"clubId", board.club},
        {"eventId", board.run}, {"icon", board.icon}, {"players", std::move(players)}};
    return reply("ReplyClubLeaderboard", {{"leaderboard", document.dump()}});
}
