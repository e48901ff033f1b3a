/*
 * Pairs requests about friends with the replies that answer them. The requests derive from
 * RequestSigned and so carry the player's id and its signature; the replies derive from ReplyBase,
 * whose status tells whether the request succeeded. A record's table holds the base's fields first
 * and then its own, and the aliases at the end bind request and reply types into operations.
 * className() is only declared here, so a new record also needs a PROTOCOL_CLASS line in the
 * source.
 */
#pragma once

#include "net/protocol/Protocol.h"

// Friends, and the lives and lanterns that they ask of each other.
namespace Protocol {

using AskSend = std::map<Int, std::uint8_t>;  // what was asked of and sent to each friend, by his id

struct RequestFriends : RequestSigned {
    Long localTime = 0;  // of the device's clock, in seconds since 1970
    List<std::string> fbIds, pgsIds;
    // The macro turns the members' names into the JSON keys, so renaming a member changes what is
    // sent.
    PROTOCOL_RECORD(RequestFriends, RequestSigned, localTime, fbIds, pgsIds)
};
struct ReplyFriends : ReplyBase {
    List<std::string> friends;  // a JSON document for each friend
    // Optional, so that a reply without the map can be told from one with an empty map.
    std::optional<AskSend> askSend;
    PROTOCOL_RECORD(ReplyFriends, ReplyBase, friends, askSend)
};

struct RequestAddFriend : RequestSigned {
    Int friendId = 0;
    PROTOCOL_RECORD(RequestAddFriend, RequestSigned, friendId)
};
struct ReplyAddFriend : ReplyBase {
    static std::string_view className();
    Text friendDocument;
    // Written out instead of using PROTOCOL_RECORD, because the key `friend` is a C++ keyword and
    // can't be a member's name.
    static constexpr auto record() {
        return fields(fieldsOf<ReplyBase>(), member(&ReplyAddFriend::friendDocument, "friend"));
    }
};
struct RequestRemoveFriend : RequestSigned {
    Int friendId = 0;
    PROTOCOL_RECORD(RequestRemoveFriend, RequestSigned, friendId)
};
struct ReplyRemoveFriend : ReplyBase {
    // Has no members of its own: the outcome is in the status and error of ReplyBase.
    PROTOCOL_RECORD(ReplyRemoveFriend, ReplyBase)
};

// Defines a request to several friends at once. There are four, which differ only in their names.
#define ASK_OR_SEND(What)                                                                                    \
    struct Request##What : RequestSigned {                                                                   \
        Long localTime = 0;                                                                                  \
        List<Int> friendIds;                                                                                 \
        PROTOCOL_RECORD(Request##What, RequestSigned, localTime, friendIds)                                  \
    };                                                                                                       \
    struct Reply##What : ReplyBase {                                                                         \
        std::optional<AskSend> askSend;                                                                      \
        PROTOCOL_RECORD(Reply##What, ReplyBase, askSend)                                                     \
    };
// Makes RequestSendLives and ReplySendLives; both need PROTOCOL_CLASS lines of their own, as the
// macro only declares className().
ASK_OR_SEND(SendLives)
ASK_OR_SEND(AskLives)
ASK_OR_SEND(SendLanterns)
ASK_OR_SEND(AskLanterns)
#undef ASK_OR_SEND

}  // namespace Protocol

using RequestFriendsOperation = Quorb::Operation<Protocol::RequestFriends, Protocol::ReplyFriends>;
using RequestAddFriendOperation = Quorb::Operation<Protocol::RequestAddFriend, Protocol::ReplyAddFriend>;
using RequestRemoveFriendOperation =
    Quorb::Operation<Protocol::RequestRemoveFriend, Protocol::ReplyRemoveFriend>;
using RequestSendLivesOperation = Quorb::Operation<Protocol::RequestSendLives, Protocol::ReplySendLives>;
using RequestAskLivesOperation = Quorb::Operation<Protocol::RequestAskLives, Protocol::ReplyAskLives>;
using RequestSendLanternsOperation =
    Quorb::Operation<Protocol::RequestSendLanterns, Protocol::ReplySendLanterns>;
using RequestAskLanternsOperation =
    Quorb::Operation<Protocol::RequestAskLanterns, Protocol::ReplyAskLanterns>;
