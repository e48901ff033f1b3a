#include "net/protocol/ReportRecords.h"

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
    const auto has = [](std::string_view text, std::string_view word) {
        return lowerCase(text).find(word) != std::string::npos;
    };
    if (has(system, "ios")) return PlatformId::iOS;
    if (!has(system, "android")) return PlatformId::Web;
    return has(deviceName, "amazon") ? PlatformId::Amazon : PlatformId::Android;
}

}  // namespace Protocol
