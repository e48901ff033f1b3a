#pragma once

#include "data/Json.h"

#include <chrono>
#include <map>
#include <string>
#include <string_view>

// Live events, as designers write them down. A mistake in a sheet throws DataError.

// "Balance - Calendar": events that repeat every so many weeks, and events that come each year on
// the same day. The dates are the same whenever they are made.
struct EventCalendar {
    // By the name of the file: the events that need no server, and the sales, which travel with the
    // offers.
    static constexpr const char *eventsFile = "GameEventsSchedule.json",
                                *offersFile = "SpecialOffers_GameEventsSchedule.json";
    [[nodiscard]] static std::map<std::string, Json> Parse(std::string_view sheet);

    static constexpr std::chrono::year lastYear{2037};  // the player's state can't hold later ones
    [[nodiscard]] static bool endsSoon(std::chrono::sys_days today);  // in less than a year
};

// "Balance - Events": what stands on the island while an event runs.
struct GameEventsMetagameParser {
    [[nodiscard]] static Json Parse(std::string_view sheet);
};
