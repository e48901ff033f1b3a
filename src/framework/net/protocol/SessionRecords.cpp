/*
 * Names the session records and joins them to the tables of classes; parts such as Schedule have
 * no className() and need no line.
 */
#include "net/protocol/SessionRecords.h"

#include "net/protocol/ProtocolJson.h"

namespace Protocol {

PROTOCOL_CLASS(RequestAuth)
PROTOCOL_CLASS(RequestUTC)
PROTOCOL_CLASS(ReplyUTC)
PROTOCOL_CLASS(RequestLocation)
PROTOCOL_CLASS(ReplyLocation)
PROTOCOL_CLASS(RequestLBSchedule)
PROTOCOL_CLASS(ReplyLeaderboardsSchedule)
PROTOCOL_CLASS(RequestDeposits)
PROTOCOL_CLASS(ReplyDeposits)
PROTOCOL_CLASS(RequestDoc)
PROTOCOL_CLASS(ReplyDoc)
PROTOCOL_CLASS(ReplyError)

}  // namespace Protocol
