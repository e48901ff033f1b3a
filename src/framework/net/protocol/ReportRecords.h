#pragma once

#include "net/protocol/Protocol.h"

// Reports to the server: logins, marketing events, purchases, and the address for push messages.
namespace Protocol {

enum class PlatformId { Unknown, Web, iOS, Android, Amazon, Desktop };
// The platform by which the servers know a device. All devices that are no phones count as Web.
PlatformId platformOf(std::string_view system, std::string_view deviceName);

struct RequestReportLogin : RequestBase {
    Text Email, Gender, FirstName, LastName, FacebookId, PictureUrl, AppVersion;
    std::optional<std::array<Int, 2>> AgeRange;
    static std::string_view className();
    static constexpr auto record() {
        using T = RequestReportLogin;
        return fields(fieldsOf<RequestBase>(), member(&T::Email, "e"), member(&T::Gender, "g"),
            member(&T::FirstName, "f"), member(&T::LastName, "l"), member(&T::FacebookId, "fi"),
            member(&T::PictureUrl, "p"), member(&T::AppVersion, "av"), member(&T::AgeRange, "ar"));
    }
};

struct MEvent {
    Text boPlayerId;
    Long time = 0;  // milliseconds since 1970
    Int id = 0, level = 0;
    Long idx = 0;  // its place in the queue of events
    static std::string_view className();
    static constexpr auto record() {
        return fields(member(&MEvent::boPlayerId, "b"), member(&MEvent::time, "t"), member(&MEvent::id, "i"),
            member(&MEvent::level, "l"), member(&MEvent::idx, "x"));
    }
};
struct MLoginEvent : MEvent {
    Text Locale;
    // In the JSON the platform is called "i", like the event's `id`, and takes the place of that.
    Protocol::PlatformId PlatformId = Protocol::PlatformId::Unknown;
    Text PlatformVersion, DeviceName, DeviceAdvertisingId, Idfv;
    static std::string_view className();
    static constexpr auto record() {
        using T = MLoginEvent;
        return fields(fieldsOf<MEvent>(), member(&T::Locale, "o"), member(&T::PlatformId, "i"),
            member(&T::PlatformVersion, "v"), member(&T::DeviceName, "n"),
            member(&T::DeviceAdvertisingId, "a"), member(&T::Idfv, "f"));
    }
};
// Events that wait to be sent, as a file keeps them. A text that can't be read gives none.
std::string textOf(const std::vector<Any<MEvent>>& events);
std::vector<Any<MEvent>> eventsFrom(std::string_view text);

struct RequestReportEvents : RequestBase {
    std::vector<Any<MEvent>> events;
    static std::string_view className();
    static constexpr auto record() {
        return fields(fieldsOf<RequestBase>(), member(&RequestReportEvents::events, "e"));
    }
};
struct ReplyReportEvents : ReplyBase {
    Long minIdx = 0, maxIdx = 0;  // the first and the last event that have arrived
    PROTOCOL_RECORD(ReplyReportEvents, ReplyBase, minIdx, maxIdx)
};

struct RequestReportTransaction : RequestBase {
    Text BOPlayerId;
    Int TransactionsCount = 0;
    Protocol::PlatformId PlatformId = Protocol::PlatformId::Unknown;
    Text TransactionId, CurrencyIso;
    double CurrencyAmount = 0;
    Text ProductId;
    double GoldAmount = 0;
    Text Receipt, BackOfficeID;
    static std::string_view className();
    static constexpr auto record() {
        using T = RequestReportTransaction;
        return fields(fieldsOf<RequestBase>(), member(&T::BOPlayerId, "b"),
            member(&T::TransactionsCount, "c"), member(&T::PlatformId, "p"), member(&T::TransactionId, "t"),
            member(&T::CurrencyIso, "i"), member(&T::CurrencyAmount, "a"), member(&T::ProductId, "d"),
            member(&T::GoldAmount, "g"), member(&T::Receipt, "r"), member(&T::BackOfficeID, "bo"));
    }
};
enum class TransactionResult { Ok, Blocked, Failed, Duplicated };
struct ReplyReportTransaction : ReplyBase {
    Text TransactionId, InternalId;
    TransactionResult result = TransactionResult::Ok;
    static std::string_view className();
    static constexpr auto record() {
        using T = ReplyReportTransaction;
        return fields(fieldsOf<ReplyBase>(), member(&T::TransactionId, "t"),
            member(&T::InternalId, "InternalId"), member(&T::result, "result"));
    }
};

// Push messages. These two requests go to the server that sends them.
struct Register : RequestBase {
    Text installId, signature, token;
    PlatformId platform = PlatformId::Unknown;
    Int language = 0, level = 0;
    Text playerName;
    Int registrationDate = 0, lastArea = 0;  // when the player began, and his last quest
    Text gameVersion;
    PROTOCOL_RECORD(Register, RequestBase, installId, signature, token, platform, language, level, playerName,
        registrationDate, lastArea, gameVersion)
};
struct Unregister : RequestBase {
    Text installId, signature;
    PROTOCOL_RECORD(Unregister, RequestBase, installId, signature)
};

}  // namespace Protocol
