/*
 * Defines className() for the friend records and, while static objects are initialised, adds their
 * classes to types() and classNames(), which the JSON code looks them up in.
 */
#include "net/protocol/FriendRecords.h"

#include "net/protocol/ProtocolJson.h"

namespace Protocol {

PROTOCOL_CLASS(RequestFriends)
PROTOCOL_CLASS(ReplyFriends)
PROTOCOL_CLASS(RequestAddFriend)
PROTOCOL_CLASS(ReplyAddFriend)
PROTOCOL_CLASS(RequestRemoveFriend)
PROTOCOL_CLASS(ReplyRemoveFriend)
PROTOCOL_CLASS(RequestSendLives)
PROTOCOL_CLASS(ReplySendLives)
PROTOCOL_CLASS(RequestAskLives)
PROTOCOL_CLASS(ReplyAskLives)
PROTOCOL_CLASS(RequestSendLanterns)
PROTOCOL_CLASS(ReplySendLanterns)
PROTOCOL_CLASS(RequestAskLanterns)
PROTOCOL_CLASS(ReplyAskLanterns)

}  // namespace Protocol
