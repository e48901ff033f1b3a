#pragma once

#include "base/Event.h"
#include "net/Operation.h"
#include "net/protocol/LeaderboardRecords.h"

// The best players and clubs, of the player's own country and of the world. It keeps the last board of each
// kind, and one request of a kind is on its way at a time.
class Leaderboards : public Tracked {
public:
    struct Player {
        int level = 0, cups = 0, id = 0;
        Protocol::Text name;
        int clubId = 0;
        Protocol::Text clubIcon, clubName;
        static constexpr auto record() {
            using Protocol::member;
            return fields(member(&Player::level, "l"), member(&Player::cups, "c"), member(&Player::id, "i"),
                member(&Player::name, "n"), member(&Player::clubId, "ci"), member(&Player::clubIcon, "cc"),
                member(&Player::clubName, "cn"));
        }
    };
    struct Club {
        int score = 0, id = 0;
        Protocol::Text icon, name;
        int members = 0, helps = 0, privat = 0;
        static constexpr auto record() {
            using Protocol::member;
            return fields(member(&Club::score, "s"), member(&Club::id, "i"), member(&Club::icon, "c"),
                member(&Club::name, "n"), member(&Club::members, "m"), member(&Club::helps, "h"),
                member(&Club::privat, "p"));
        }
    };
    template <class Entry>
    struct Board {
        std::optional<std::vector<Entry>> entries;
        std::optional<Entry> mine;
        int myPlace = 0;  // from 0; -1: none
    };

    // The player's ids. Without an id from the server there are no boards of players.
    struct Who {
        std::function<std::optional<int>()> playerId;
        std::function<int()> clubId;  // -1 without one
    };
    Leaderboards(Quorb::ServerConnect& server, Who who) : m_server(server), m_who(std::move(who)) {}

    void RequestLocalPlayersLB() { requestPlayers(m_localPlayers, false); }
    void RequestGlobalPlayersLB() { requestPlayers(m_globalPlayers, true); }
    void RequestLocalClubsLB() { requestClubs(m_localClubs, false); }
    void RequestGlobalClubsLB() { requestClubs(m_globalClubs, true); }

    // The last board of each kind; nothing until the first one has come.
    [[nodiscard]] const std::optional<Board<Player>>& LocalPlayersLB() const { return m_localPlayers.board; }
    [[nodiscard]] const std::optional<Board<Player>>& GlobalPlayersLB() const {
        return m_globalPlayers.board;
    }
    [[nodiscard]] const std::optional<Board<Club>>& LocalClubsLB() const { return m_localClubs.board; }
    [[nodiscard]] const std::optional<Board<Club>>& GlobalClubsLB() const { return m_globalClubs.board; }
    Event<>&OnLocalPlayersLBRecieved = m_localPlayers.received,
    &OnGlobalPlayersLBRecieved = m_globalPlayers.received;
    Event<>&OnLocalClubsLBRecieved = m_localClubs.received, &OnGlobalClubsLBRecieved = m_globalClubs.received;
    Event<> OnFailure;  // a request of any kind has failed

private:
    template <class Entry, class Request, class Reply>
    struct Kind {
        Quorb::Operation<Request, Reply> operation;
        std::optional<Board<Entry>> board;
        Event<> received;
    };
    using Players = Kind<Player, Protocol::RequestPlayersLB, Protocol::ReplyPlayersLB>;
    using Clubs = Kind<Club, Protocol::RequestClubsLB, Protocol::ReplyClubsLB>;
    void requestPlayers(Players& kind, bool global);
    void requestClubs(Clubs& kind, bool global);
    template <class OneKind, class Request>
    void request(OneKind& kind, Request asked);

    Quorb::ServerConnect& m_server;
    Who m_who;
    Players m_localPlayers, m_globalPlayers;
    Clubs m_localClubs, m_globalClubs;
};
