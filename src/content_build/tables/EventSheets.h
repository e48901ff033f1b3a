#pragma once

#include "Sheet.h"

#include <chrono>
#include <map>

// Live events, as designers write them down. A mistake in a sheet throws DataError, or is added to `slips`.

// The sheet "Balance - Calendar": events that repeat every few weeks, and events that come each year on the
// same day. The result doesn't depend on the day on which it is made.
struct EventCalendar {
    // Returns two files by name. One has the events that need no server. The other has the sales, which are
    // published together with the offers.
    static constexpr const char *eventsFile = "GameEventsSchedule.json",
                                *offersFile = "SpecialOffers_GameEventsSchedule.json";
    [[nodiscard]] static std::map<std::string, Json> Parse(std::string_view sheet, Slips* slips = nullptr);

    static constexpr std::chrono::year lastYear{2037};  // the player's state can't hold later ones
    [[nodiscard]] static bool endsSoon(std::chrono::sys_days today);  // the calendar ends in less than a year
};

// The sheet "Balance - Events": the things that stand on the island while an event runs.
struct GameEventsMetagameParser {
    [[nodiscard]] static Json Parse(std::string_view sheet, Slips* slips = nullptr);
};
