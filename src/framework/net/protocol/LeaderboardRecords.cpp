/*
 * Names the leaderboard records and joins them to the tables of classes. Player has no line here,
 * since it has a field table but no className().
 */
#include "net/protocol/LeaderboardRecords.h"

#include "net/protocol/ProtocolJson.h"

namespace Protocol {

PROTOCOL_CLASS(RequestPlayersLB)
PROTOCOL_CLASS(RequestClubsLB)
PROTOCOL_CLASS(ReplyPlayersLB)
PROTOCOL_CLASS(ReplyClubsLB)
PROTOCOL_CLASS(RequestLBPlacement)
PROTOCOL_CLASS(RequestLB)
PROTOCOL_CLASS(ReplyLB)
PROTOCOL_CLASS(RequestClubLeaderboard)
PROTOCOL_CLASS(RequestCVCLeaderboard)
PROTOCOL_CLASS(RequestFlowerCVCLeaderboard)
PROTOCOL_CLASS(RequestSeashellCVCLeaderboard)
PROTOCOL_CLASS(ReplyClubLeaderboard)

}  // namespace Protocol
