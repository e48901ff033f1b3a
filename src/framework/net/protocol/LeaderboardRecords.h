#pragma once

#include "net/protocol/Protocol.h"

// Leaderboards: of all players and clubs, and of events. The boards come as texts with JSON of their own.
namespace Protocol {

// ---- All players and clubs ----------------------------------------------------------------------

struct RequestPlayersLB : RequestBase {
    bool global = false;  // true: the board of the whole world; false: of the player's own country
    Int playerId = 0;
    PROTOCOL_RECORD(RequestPlayersLB, RequestBase, global, playerId)
};
struct RequestClubsLB : RequestBase {
    bool global = false;
    Int myClubId = 0;  // -1 without one
    PROTOCOL_RECORD(RequestClubsLB, RequestBase, global, myClubId)
};
struct ReplyPlayersLB : ReplyBase {
    Text items, myitem;
    Int myplace = 0;  // the first is 0, -1 is none
    PROTOCOL_RECORD(ReplyPlayersLB, ReplyBase, items, myitem, myplace)
};
struct ReplyClubsLB : ReplyBase {
    Text items, myitem;
    Int myplace = 0;
    PROTOCOL_RECORD(ReplyClubsLB, ReplyBase, items, myitem, myplace)
};

// ---- Events that each player plays alone --------------------------------------------------------

enum class LeaderBoardType { LEAGUE_EVENT, LEGENDARY_ARENA };
enum class LeaderBoardSubType { BOOSTER_EVENT, RAINBOW };

struct RequestLBPlacement : RequestSigned {
    Long eventId = 0;
    Int score = 0;
    PROTOCOL_RECORD(RequestLBPlacement, RequestSigned, eventId, score)
};
struct RequestLB : RequestSigned {
    Int leaderboardId = 0;
    Long version = 0;  // of the board that the game has already
    // The player's id on this board in earlier versions of the game, if he had one.
    Int fallbackPlayerId = 0, fallbackType = 0, fallbackScore = 0;
    PROTOCOL_RECORD(
        RequestLB, RequestSigned, leaderboardId, version, fallbackPlayerId, fallbackType, fallbackScore)
};
struct ReplyLB : ReplyBase {
    Text lbdata;
    PROTOCOL_RECORD(ReplyLB, ReplyBase, lbdata)
};
// An entry of the board in a `ReplyLB`.
struct Player {
    Int id = 0;
    Text name;
    Int score = 0, fitness = 0;
    static constexpr auto record() {
        return fields(member(&Player::id, "i"), member(&Player::name, "n"), member(&Player::score, "s"),
            member(&Player::fitness, "f"));
    }
};

// ---- Events of clubs ----------------------------------------------------------------------------

// Asks for the board of a club event. `leaderboardId` is enough once it is known. Until then it is -1, and
// the other fields say who the player is and how many keys he has.
struct RequestClubLeaderboard : RequestBase {
    Int clubId = 0;
    Long eventId = 0;
    Int leaderboardId = 0, playerId = 0;
    Text name;
    Int keys = 0;
    PROTOCOL_RECORD(RequestClubLeaderboard, RequestBase, clubId, eventId, leaderboardId, playerId, name, keys)
};
struct RequestCVCLeaderboard : RequestBase {
    Int clubId = 0;
    Long eventId = 0;
    Int leaderboardId = 0, playerId = 0;
    Text name;
    std::array<Int, 4> relics{};
    PROTOCOL_RECORD(
        RequestCVCLeaderboard, RequestBase, clubId, eventId, leaderboardId, playerId, name, relics)
};
struct RequestFlowerCVCLeaderboard : RequestBase {
    Int clubId = 0;
    Long eventId = 0;
    Int leaderboardId = 0, playerId = 0;
    Text name;
    Int flowers = 0, flowerPoints = 0;
    PROTOCOL_RECORD(RequestFlowerCVCLeaderboard, RequestBase, clubId, eventId, leaderboardId, playerId, name,
        flowers, flowerPoints)
};
struct RequestSeashellCVCLeaderboard : RequestBase {
    Int clubId = 0;
    Long eventId = 0;
    Int leaderboardId = 0, playerId = 0;
    Text name;
    Int seashells = 0;
    PROTOCOL_RECORD(
        RequestSeashellCVCLeaderboard, RequestBase, clubId, eventId, leaderboardId, playerId, name, seashells)
};
struct ReplyClubLeaderboard : ReplyBase {
    Text leaderboard;
    PROTOCOL_RECORD(ReplyClubLeaderboard, ReplyBase, leaderboard)
};

}  // namespace Protocol

using RequestLBOp = Quorb::Operation<Protocol::RequestLB, Protocol::ReplyLB>;
using RequestLBPlacementOp = Quorb::Operation<Protocol::RequestLBPlacement, Protocol::ReplyLB>;

namespace Clubs {

template <class Request>
using LeaderboardCall = Quorb::Operation<Request, Protocol::ReplyClubLeaderboard>;

using RequestClubLeaderboardOperation = LeaderboardCall<Protocol::RequestClubLeaderboard>;
using RequestCVCLeaderboardOperation = LeaderboardCall<Protocol::RequestCVCLeaderboard>;
using RequestFlowerCVCLeaderboardOperation = LeaderboardCall<Protocol::RequestFlowerCVCLeaderboard>;
using RequestSeashellCVCLeaderboardOperation = LeaderboardCall<Protocol::RequestSeashellCVCLeaderboard>;

}  // namespace Clubs
