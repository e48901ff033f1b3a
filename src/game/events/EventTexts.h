#pragma once

#include "events/EventsBallanceData.h"
#include "events/EventsScheduleData.h"

#include <string>
#include <string_view>
#include <vector>

// Reads what the content and the server say of live events. A fault costs only the event, or the one run, to
// which it belongs; `faults` names it with its file and its row. In our own content the build takes faults
// as errors.
namespace EventTexts {

using Faults = std::vector<std::string>;

EventsScheduleData schedule(std::string_view text, std::string_view source, Faults& faults);
EventsBallanceData balance(std::string_view text, std::string_view source, Faults& faults);
GameEventsBallanceData gates(std::string_view text, std::string_view source, Faults& faults);
GameEventsMetaGameBallanceData islandObjects(std::string_view text, std::string_view source, Faults& faults);

// Why this program can't use a downloaded text, which may have been made for a newer program; nothing
// when it can. `key` is the one by which the game asks for the text. An event that only the newer program
// knows is no fault here. The schedule has none either, since each would cost only one run.
std::vector<std::string> faultsOfDownloaded(std::string_view key, std::string_view text);

// Takes out runs that begin before the last one has ended, and those that take no time.
void checkOrder(EventType type, EventsScheduleData::List& runs, std::string_view source, Faults& faults);

}  // namespace EventTexts
