#include "net/protocol/ReportRecords.h"

#include "net/protocol/ProtocolJson.h"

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

}  // namespace Protocol
