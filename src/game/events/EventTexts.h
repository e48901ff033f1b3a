#pragma once

#include "events/EventsBallanceData.h"
#include "events/EventsScheduleData.h"

#include <string>
#include <string_view>
#include <vector>

// Reads what the content and the server say of live events. A fault costs only the event, or the
// one run, to which it belongs; `faults` names it with its file and its row. In our own content the
// build takes faults as errors.
namespace EventTexts {

using Faults = std::vector<std::string>;

EventsScheduleData schedule(std::string_view text, std::string_view source, Faults& faults);
EventsBallanceData balance(std::string_view text, std::string_view source, Faults& faults);
GameEventsBallanceData gates(std::string_view text, std::string_view source, Faults& faults);
GameEventsMetaGameBallanceData islandObjects(std::string_view text, std::string_view source, Faults& faults);

// Takes out runs that begin before the last one has ended, and those that take no time.
void checkOrder(EventType type, EventsScheduleData::List& runs, std::string_view source, Faults& faults);

}  // namespace EventTexts
