#pragma once

#include "net/protocol/Protocol.h"

// Signing in, the server's time, the calendar of events, and named documents.
namespace Protocol {

// Signs in an installation. The reply brings the cookie "playerId".
struct RequestAuth : RequestBase {
    Text installationId;
    PROTOCOL_RECORD(RequestAuth, RequestBase, installationId)
};

struct RequestUTC : RequestBase {
    PROTOCOL_RECORD(RequestUTC, RequestBase)
};
struct ReplyUTC : ReplyBase {
    Long UTCnowMs = 0;
    PROTOCOL_RECORD(ReplyUTC, ReplyBase, UTCnowMs)
};

// Asks in which country the player is, since in some he has to be asked for consent.
struct RequestLocation : RequestBase {
    PROTOCOL_RECORD(RequestLocation, RequestBase)
};
struct ReplyLocation : ReplyBase {
    bool europe = false;
    Text country;
    PROTOCOL_RECORD(ReplyLocation, ReplyBase, europe, country)
};

// The calendar of events for all players, in seconds since 1970.
struct RequestLBSchedule : RequestBase {
    PROTOCOL_RECORD(RequestLBSchedule, RequestBase)
};
struct Schedule {
    Int type = 0;
    Long start = 0, end = 0;
    PROTOCOL_PART(Schedule, type, start, end)
};
struct HappyHourExtra {
    Text offerId, packName;
    Int happyHourExtraGoldPercent = 0, happyHourExtraGold = 0;
    PROTOCOL_PART(HappyHourExtra, offerId, packName, happyHourExtraGoldPercent, happyHourExtraGold)
};
struct ReplyLeaderboardsSchedule : ReplyBase {
    Long UTCnowMs = 0;
    // When events run. Each list has its own meaning for the numbers in `Schedule::type`.
    List<Schedule> schedule0;  // 0: the booster league, 1: Rainbow, 2: happy hours
    List<Schedule> schedule1;  // 0: the Legendary Arena
    List<Schedule> clubs0;     // 0: the club chest
    List<Schedule> clubs1;     // 0: Rozod Ididev, 1: Flower, 2: Seashell
    List<HappyHourExtra> happyHourExtras;
    PROTOCOL_RECORD(
        ReplyLeaderboardsSchedule, ReplyBase, UTCnowMs, schedule0, schedule1, clubs0, clubs1, happyHourExtras)
};

// What the player has paid in the store so far.
struct RequestDeposits : RequestBase {
    PROTOCOL_RECORD(RequestDeposits, RequestBase)
};
struct DepositData {
    Long time = 0;  // milliseconds since 1970
    double amount = 0;
    Text BackOfficeID;
    static constexpr auto record() {
        return fields(member(&DepositData::time, "t"), member(&DepositData::amount, "a"),
            member(&DepositData::BackOfficeID, "bo"));
    }
};
struct ReplyDeposits : ReplyBase {
    Long regDate = 0;
    List<DepositData> deposits;
    PROTOCOL_RECORD(ReplyDeposits, ReplyBase, regDate, deposits)
};

struct RequestDoc : RequestBase {
    Text name;
    Int hash = 0;  // of the copy that the game has already
    PROTOCOL_RECORD(RequestDoc, RequestBase, name, hash)
};
struct ReplyDoc : ReplyBase {
    Text doc;
    bool same = false;  // the game's copy is still right
    PROTOCOL_RECORD(ReplyDoc, ReplyBase, doc, same)
};

// Tells why a whole batch of requests has failed.
struct ReplyError : ReplyBase {
    Text message;
    PROTOCOL_RECORD(ReplyError, ReplyBase, message)
};

}  // namespace Protocol

using RequestDocOp = Quorb::Operation<Protocol::RequestDoc, Protocol::ReplyDoc>;
