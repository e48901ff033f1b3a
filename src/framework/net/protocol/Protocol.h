#pragma once

#include "data/Bytes.h"
#include "data/MemberNames.h"
#include "data/RecordTable.h"
#include "net/protocol/Any.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

// `Operation` is defined in net/Operation.h. The records only name it, to say which reply belongs to
// which request.
namespace Quorb {
template <class TRequest, class TReply>
class Operation;
}

// Requests to the game's servers, and their replies. Each is a record: plain data with one line that makes
// its table:
//
//     struct RequestClub : RequestSigned {
//         Int id;
//         Long version;
//         PROTOCOL_RECORD(RequestClub, RequestSigned, id, version)
//     };
//
// The name of a record is given in the source beside the header, by PROTOCOL_CLASS(RequestClub). Only such
// sources have to know about JSON.
//
// Numbers and flags are left out while they are 0 or false. An absent text or list differs from an empty one.
namespace Protocol {

using Int = std::int32_t;
using Long = std::int64_t;
using Text = std::optional<std::string>;
template <class T>
using List = std::optional<std::vector<T>>;

// A member that is written under another name than its own.
template <class Owner, class Member>
constexpr auto member(Member Owner::*place, std::string_view name) {
    if constexpr (std::is_arithmetic_v<Member> || std::is_enum_v<Member>)
        return field(place, name, Member{});
    else
        return field(place, name);
}

#define PROTOCOL_MEMBER(Class, name) ::Protocol::member(&Class::name, #name)
// Makes the table of a record that is only sent as a part of other records.
#define PROTOCOL_PART(Class, first, ...)                                                                     \
    static constexpr auto record() {                                                                         \
        return fields(PROTOCOL_MEMBER(Class, first)                                                          \
                FOR_EACH_MEMBER(PROTOCOL_MEMBER, Class __VA_OPT__(, ) __VA_ARGS__));                         \
    }
#define PROTOCOL_RECORD(Class, Base, ...)                                                                    \
    static std::string_view className();                                                                     \
    static constexpr auto record() {                                                                         \
        return fields(fieldsOf<Base>() FOR_EACH_MEMBER(PROTOCOL_MEMBER, Class __VA_OPT__(, ) __VA_ARGS__));  \
    }

// ---- What all requests and replies begin with ---------------------------------------------------

struct RequestBase {
    Long operation = 0;  // 0: nobody waits for the answer
    static std::string_view className();
    static constexpr auto record() { return fields(member(&RequestBase::operation, "on")); }
};

// A request in the name of a player, with the id that the server gave him and its signature.
struct RequestSigned : RequestBase {
    Int playerId = 0;
    Text playerIdSig;
    PROTOCOL_RECORD(RequestSigned, RequestBase, playerId, playerIdSig)
};

enum class Status {
    Ok,
    Error,
    ClubFull,
    ClubPrivate,
    ClubNotMember,
    CantSendLife,
    InvalidPlayerId,
    CantSendLantern
};

struct ReplyBase {
    Long operation = 0;
    Status status = Status::Ok;
    Text error;
    [[nodiscard]] bool IsSuccess() const { return status == Status::Ok; }
    static std::string_view className();
    static constexpr auto record() {
        return fields(member(&ReplyBase::operation, "op"), member(&ReplyBase::status, "st"),
            member(&ReplyBase::error, "er"));
    }
};

// ---- What travels: requests there, replies back -------------------------------------------------

// The cookies that the server has sent last. They go back to it with the next requests.
using Cookies = std::map<std::string, std::string>;

struct Request {
    Cookies cookies;
    std::vector<Any<RequestBase>> requests;
    PROTOCOL_PART(Request, cookies, requests)
};

struct Reply {
    Cookies cookies;
    std::vector<Any<ReplyBase>> replies;
    PROTOCOL_PART(Reply, cookies, replies)
};

// ToBytes and FromBytes may run on any thread.
Bytes ToBytes(const Request& request);
Reply FromBytes(std::span<const std::uint8_t> bytes);  // throws DataError; its message has no signatures

// The text, without the values of signatures.
std::string withoutSignatures(std::string_view json);

}  // namespace Protocol
