/*
 * Joins the report records to the tables of classes, sorts devices into platforms, and turns the
 * queue of waiting events into text and back.
 */
#include "net/protocol/ReportRecords.h"

#include "base/Log.h"
#include "net/protocol/ProtocolJson.h"
#include "text/Letters.h"

namespace Protocol {

PROTOCOL_CLASS(RequestReportLogin)
PROTOCOL_CLASS(MEvent)
PROTOCOL_CLASS(MLoginEvent)
PROTOCOL_CLASS(RequestReportEvents)
PROTOCOL_CLASS(ReplyReportEvents)
PROTOCOL_CLASS(RequestReportTransaction)
PROTOCOL_CLASS(ReplyReportTransaction)
PROTOCOL_CLASS(Register)
PROTOCOL_CLASS(Unregister)

PlatformId platformOf(std::string_view system, std::string_view deviceName) {
    // Lowers only the text, so the words looked for must be in lower case.
    const auto has = [](std::string_view text, std::string_view word) {
        return lowerCase(text).find(word) != std::string::npos;
    };
    if (has(system, "ios")) return PlatformId::iOS;
    if (!has(system, "android")) return PlatformId::Web;
    // The device's name counts only on Android: "Android" with "Amazon Fire" gives Amazon.
    return has(deviceName, "amazon") ? PlatformId::Amazon : PlatformId::Android;
}

std::string textOf(const std::vector<Any<MEvent>>& events) {
    const RecordStyle style{.leaveOutDefaults = true, .leaveOutNulls = true, .tags = &types()};
    return RecordWriter{style}.write(events).dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::vector<Any<MEvent>> eventsFrom(std::string_view text) {
    try {
        return readRecord<std::vector<Any<MEvent>>>(text, "events", {.tags = &types()});
    } catch (const DataError& error) {
        // One event that can't be read loses the whole list, since the error ends the reading of
        // all.
        logWarning("{}", error.what());
        return {};
    }
}

}  // namespace Protocol
