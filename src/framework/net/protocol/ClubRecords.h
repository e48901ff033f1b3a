#pragma once

#include "net/protocol/Protocol.h"

// Clubs: who is in one, what is said there, and what members give each other. Documents come as texts with
// JSON of their own, which the clubs read.
namespace Protocol {

// The number of relics of each kind that the player has found.
using Relics = std::array<Int, 4>;

struct RequestUid : RequestBase {
    PROTOCOL_RECORD(RequestUid, RequestBase)
};
struct ReplyUid : ReplyBase {
    Int uid = 0;  // the player's id; signed requests carry it, together with `sig`
    Text sig;
    PROTOCOL_RECORD(ReplyUid, ReplyBase, uid, sig)
};

// ---- Replies of several requests ----------------------------------------------------------------

struct ReplyClub : ReplyBase {
    Text club;
    PROTOCOL_RECORD(ReplyClub, ReplyBase, club)
};
struct ReplyState : ReplyBase {
    Text state;
    PROTOCOL_RECORD(ReplyState, ReplyBase, state)
};
struct ReplyStateClub : ReplyBase {
    Text state, club;
    PROTOCOL_RECORD(ReplyStateClub, ReplyBase, state, club)
};
struct ReplyChat : ReplyBase {
    Text chat;
    PROTOCOL_RECORD(ReplyChat, ReplyBase, chat)
};

// ---- Finding a club -----------------------------------------------------------------------------

struct RequestRandomClub : RequestBase {
    Int level = 0, language = 0;
    PROTOCOL_RECORD(RequestRandomClub, RequestBase, level, language)
};
struct RequestClubsToJoin : RequestBase {
    Int level = 0, language = 0;
    PROTOCOL_RECORD(RequestClubsToJoin, RequestBase, level, language)
};
struct ReplyClubsToJoin : ReplyBase {
    List<std::string> clubs;
    PROTOCOL_RECORD(ReplyClubsToJoin, ReplyBase, clubs)
};
struct RequestSearchClub : RequestBase {
    Text search;
    PROTOCOL_RECORD(RequestSearchClub, RequestBase, search)
};
struct ReplySearchClub : ReplyBase {
    List<std::string> clubs;
    PROTOCOL_RECORD(ReplySearchClub, ReplyBase, clubs)
};
struct RequestClub : RequestSigned {
    Int id = 0;
    Long version = 0;   // of the document that the game has already
    Int keepAlive = 0;  // 1 when the player is to count as active again
    PROTOCOL_RECORD(RequestClub, RequestSigned, id, version, keepAlive)
};

// ---- Being in a club ----------------------------------------------------------------------------

struct RequestState : RequestSigned {
    Long version = 0;
    PROTOCOL_RECORD(RequestState, RequestSigned, version)
};
struct RequestStateEx : RequestSigned {
    PROTOCOL_RECORD(RequestStateEx, RequestSigned)
};
struct ReplyStateEx : ReplyBase {
    Text state;
    Int players = 0;
    PROTOCOL_RECORD(ReplyStateEx, ReplyBase, state, players)
};
struct RequestCreateClub : RequestSigned {
    Text icon, name, description;
    Int privat = 0, minLevel = 0;
    Text playerName;
    Int level = 0, keys = 0;
    std::optional<Relics> relics;
    Int flowerPoints = 0, league = 0, language = 0, cups = 0;
    Long goldCupsTournamentID = 0;
    Int seashells = 0;
    PROTOCOL_RECORD(RequestCreateClub, RequestSigned, icon, name, description, privat, minLevel, playerName,
        level, keys, relics, flowerPoints, league, language, cups, goldCupsTournamentID, seashells)
};
struct RequestUpdateClub : RequestSigned {
    Int id = 0;
    Text icon, name, description;
    Int privat = 0, minLevel = 0;
    PROTOCOL_RECORD(RequestUpdateClub, RequestSigned, id, icon, name, description, privat, minLevel)
};
struct RequestJoinClub : RequestSigned {
    Int clubId = 0;
    Text playerName;
    Int level = 0, keys = 0;
    std::optional<Relics> relics;
    bool random = false;  // the club was offered by chance
    Int flowerPoints = 0, flowers = 0, league = 0, cups = 0;
    Long goldCupsTournamentID = 0;
    Int seashells = 0;
    PROTOCOL_RECORD(RequestJoinClub, RequestSigned, clubId, playerName, level, keys, relics, random,
        flowerPoints, flowers, league, cups, goldCupsTournamentID, seashells)
};
struct RequestAskJoinClub : RequestSigned {
    Int clubId = 0;
    Text name;
    Int level = 0, keys = 0, cups = 0;
    Long goldCupsTournamentID = 0;
    PROTOCOL_RECORD(RequestAskJoinClub, RequestSigned, clubId, name, level, keys, cups, goldCupsTournamentID)
};
struct RequestChangeClubRole : RequestSigned {
    Int clubId = 0, objectId = 0, objectRole = 0;
    PROTOCOL_RECORD(RequestChangeClubRole, RequestSigned, clubId, objectId, objectRole)
};
struct RequestAcceptRejectPlayer : RequestSigned {
    Int clubId = 0, objectId = 0;
    bool accept = false;
    PROTOCOL_RECORD(RequestAcceptRejectPlayer, RequestSigned, clubId, objectId, accept)
};
struct RequestUpdatePlayer : RequestSigned {
    Int keys = 0, level = 0;
    Text name, installId;
    Relics relics{};
    Int flowerPoints = 0, flowers = 0, league = 0;
    Text fbId, pgsId;  // his ids on the networks where he has signed in
    Int seashells = 0, cups = 0;
    Long goldCupsTournamentID = 0;
    PROTOCOL_RECORD(RequestUpdatePlayer, RequestSigned, keys, level, name, installId, relics, flowerPoints,
        flowers, league, fbId, pgsId, seashells, cups, goldCupsTournamentID)
};
struct RequestInviteFriendToMyClub : RequestSigned {
    Int invitee = 0;
    PROTOCOL_RECORD(RequestInviteFriendToMyClub, RequestSigned, invitee)
};
struct RequestAcceptRejectFriendInvitationToClub : RequestSigned {
    Int clubId = 0, inviter = 0;
    bool accept = false;
    PROTOCOL_RECORD(RequestAcceptRejectFriendInvitationToClub, RequestSigned, clubId, inviter, accept)
};

// ---- What is said and given ---------------------------------------------------------------------

struct RequestChat : RequestBase {
    Int id = 0;
    Long version = 0;
    PROTOCOL_RECORD(RequestChat, RequestBase, id, version)
};
struct RequestAddMessage : RequestSigned {
    Int clubId = 0;
    Text name, msg;
    Int type = 0;
    PROTOCOL_RECORD(RequestAddMessage, RequestSigned, clubId, name, msg, type)
};
struct MsgId {
    Long time = 0, fromId = 0;
    Int type = 0;
    PROTOCOL_PART(MsgId, time, fromId, type)
};
struct RequestAcceptLives : RequestSigned {
    List<MsgId> lives;
    PROTOCOL_RECORD(RequestAcceptLives, RequestSigned, lives)
};
struct RequestAcceptLanterns : RequestSigned {
    List<MsgId> lanterns;
    PROTOCOL_RECORD(RequestAcceptLanterns, RequestSigned, lanterns)
};
struct RequestRemoveMessages : RequestSigned {
    List<MsgId> messages;
    PROTOCOL_RECORD(RequestRemoveMessages, RequestSigned, messages)
};

}  // namespace Protocol

namespace Clubs {

template <class Request, class Reply>
using Call = Quorb::Operation<Request, Reply>;

using RequestUidOperation = Call<Protocol::RequestUid, Protocol::ReplyUid>;
using RandomClubOperation = Call<Protocol::RequestRandomClub, Protocol::ReplyClub>;
using RequestClubsToJoinOperation = Call<Protocol::RequestClubsToJoin, Protocol::ReplyClubsToJoin>;
using SearchClubOperation = Call<Protocol::RequestSearchClub, Protocol::ReplySearchClub>;
using RequestClubOperation = Call<Protocol::RequestClub, Protocol::ReplyClub>;
using RequestChatOperation = Call<Protocol::RequestChat, Protocol::ReplyChat>;
using RequestStateOperation = Call<Protocol::RequestState, Protocol::ReplyState>;
using RequestStateExOperation = Call<Protocol::RequestStateEx, Protocol::ReplyStateEx>;
using CreateClubOperation = Call<Protocol::RequestCreateClub, Protocol::ReplyStateClub>;
using UpdateClubOperation = Call<Protocol::RequestUpdateClub, Protocol::ReplyClub>;
using JoinClubOperation = Call<Protocol::RequestJoinClub, Protocol::ReplyStateClub>;
using ChangeClubRoleOperation = Call<Protocol::RequestChangeClubRole, Protocol::ReplyStateClub>;
using RequestAddMessageOperation = Call<Protocol::RequestAddMessage, Protocol::ReplyChat>;
using RequestAskJoinClubOperation = Call<Protocol::RequestAskJoinClub, Protocol::ReplyState>;
using RequestAcceptLifeOperation = Call<Protocol::RequestAcceptLives, Protocol::ReplyState>;
using RequestAcceptLanternOperation = Call<Protocol::RequestAcceptLanterns, Protocol::ReplyState>;
using RequestRemoveMessagesOperation = Call<Protocol::RequestRemoveMessages, Protocol::ReplyState>;
using RequestAcceptRejectPlayerOperation = Call<Protocol::RequestAcceptRejectPlayer, Protocol::ReplyChat>;
using RequestUpdatePlayerOperation = Call<Protocol::RequestUpdatePlayer, Protocol::ReplyState>;

}  // namespace Clubs

using RequestInviteFriendToMyClubOperation =
    Quorb::Operation<Protocol::RequestInviteFriendToMyClub, Protocol::ReplyState>;
using RequestAcceptRejectFriendInvitationToClubOperation =
    Quorb::Operation<Protocol::RequestAcceptRejectFriendInvitationToClub, Protocol::ReplyStateClub>;
