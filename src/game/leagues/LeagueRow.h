#pragma once

#include "events/EventTypes.h"
#include "player/Reasons.h"
#include "player/WhiteboardPredefinedId.h"

#include <array>
#include <span>
#include <string_view>

enum class PopupID : int;

// What differs between the events in which players compete for a place. All else is `LeagueEventController`.
struct LeagueRow {
    using Key = WhiteboardPredefinedId;
    EventType event = EventType::UNDEFINED;
    std::string_view report;  // begins what crash reports say of it
    const Reason& prizeWhy;
    // Players of one league meet, and rise and fall. In the arena all are equal.
    bool leagues = true;
    int lastNamedPlace = 10;  // worse places up to the tenth get this one's prize and name
    bool giftOnEntry = true;  // coming into the list brings the placement chest

    // Where the player's state keeps what lasts.
    Key rewardTaken = Key::NONE;  // 1: nothing is owed
    Key placed = Key::NONE;       // 1 once he is in this run's list; NONE: `list` tells it
    Key list = Key::NONE;         // the list's id on the server
    Key earlierId = Key::NONE;    // the player's id there in earlier versions
    int earlierKind = 0;          // the kind of the list that he was in then
    Key place = Key::NONE;        // the player's last known place; 0: none

    // Popups that open by themselves.
    PopupID leaderBoard{}, reward{}, wellDone{}, addedPoints{};

    // Templates.
    std::string_view button;               // on the island's shelf
    std::string_view playButton = "Play";  // the island's button that leads to what counts for the event
    std::string_view announcement, guide, board, rows;
    std::string_view prize, participation;
    std::array<std::string_view, 3> podium = {};  // prizes of the first places, where they have their own

    // Not 0 once the player stands in a list of this run.
    [[nodiscard]] Key inList() const { return placed != Key::NONE ? placed : list; }
};

std::span<const LeagueRow> leagueRows();
