#include "net/protocol/ClubRecords.h"

#include "net/protocol/ProtocolJson.h"

namespace Protocol {

PROTOCOL_CLASS(RequestUid)
PROTOCOL_CLASS(ReplyUid)
PROTOCOL_CLASS(ReplyClub)
PROTOCOL_CLASS(ReplyState)
PROTOCOL_CLASS(ReplyStateClub)
PROTOCOL_CLASS(ReplyChat)
PROTOCOL_CLASS(RequestRandomClub)
PROTOCOL_CLASS(RequestClubsToJoin)
PROTOCOL_CLASS(ReplyClubsToJoin)
PROTOCOL_CLASS(RequestSearchClub)
PROTOCOL_CLASS(ReplySearchClub)
PROTOCOL_CLASS(RequestClub)
PROTOCOL_CLASS(RequestState)
PROTOCOL_CLASS(RequestStateEx)
PROTOCOL_CLASS(ReplyStateEx)
PROTOCOL_CLASS(RequestCreateClub)
PROTOCOL_CLASS(RequestUpdateClub)
PROTOCOL_CLASS(RequestJoinClub)
PROTOCOL_CLASS(RequestAskJoinClub)
PROTOCOL_CLASS(RequestChangeClubRole)
PROTOCOL_CLASS(RequestAcceptRejectPlayer)
PROTOCOL_CLASS(RequestUpdatePlayer)
PROTOCOL_CLASS(RequestInviteFriendToMyClub)
PROTOCOL_CLASS(RequestAcceptRejectFriendInvitationToClub)
PROTOCOL_CLASS(RequestChat)
PROTOCOL_CLASS(RequestAddMessage)
PROTOCOL_CLASS(RequestAcceptLives)
PROTOCOL_CLASS(RequestAcceptLanterns)
PROTOCOL_CLASS(RequestRemoveMessages)

}  // namespace Protocol
