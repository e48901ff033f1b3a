#pragma once

#include "data/Record.h"
#include "events/EventTypes.h"

#include <functional>
#include <memory>

struct EventRow;

// A date as files write it, such as "2026-12-24T18:00:00", in seconds since 1970. Which clock is meant
// depends on the place in the file.
struct WrittenDate {
    int seconds = 0;
    friend auto operator<=>(const WrittenDate&, const WrittenDate&) = default;
};
void readValue(const RecordReader& reader, const Json& json, WrittenDate& date);

// When each event runs, in the order of the beginnings. Dates are on the event's own clock.
struct EventsScheduleData {
    struct EventTimeData {
        static constexpr int INVALID_TIME = -1;

        WrittenDate start_date;
        int durationSec = 0;
        std::string name;  // names the offer or the decoration
        // If set, each player has a run of this length, which begins when he comes.
        int availabilitySec = INVALID_TIME;
        RECORD(EventTimeData, start_date, durationSec, name, availabilitySec)

        [[nodiscard]] bool IsSupportsAvailabilityTimeFrameFeature() const {
            return availabilitySec != INVALID_TIME;
        }
        [[nodiscard]] int GetMaxTimeInSecondsToRunEvent() const {
            return IsSupportsAvailabilityTimeFrameFeature() ? availabilitySec : durationSec;
        }
        [[nodiscard]] int ends() const { return start_date.seconds + durationSec; }
    };
    using List = std::vector<std::shared_ptr<EventTimeData>>;  // shared, since an event keeps its current run
    // The latest run that has begun by `time`, or null.
    [[nodiscard]] static EventTimeData* runAt(const List& runs, int time);

    // The event that has its turn at `time`; null if there is none. Of the events that take turns, it is the
    // one that began first. Of two that begin together, it is the first in the rows. `runsOf` returns null
    // for events that the player may not play.
    using RunsOf = std::function<const List*(const EventRow&)>;
    [[nodiscard]] static const EventRow* turnAt(int time, const RunsOf& runsOf);

    FileMap<EventType, List> Times;
    RECORD(EventsScheduleData, Times)
};
