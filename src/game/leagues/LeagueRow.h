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
    int lastNamedPlace = 10;  // those between it and the tenth get its prize under its name
    bool giftOnEntry = true;  // who comes into the list gets the placement chest

    // Where it keeps what lasts.
    Key rewardTaken = Key::NONE;  // 1: nothing is owed
    Key placed = Key::NONE;       // 1 in this run's list; none: while `list` isn't 0
    Key list = Key::NONE;         // its id on the server
    Key earlierId = Key::NONE;    // who the player was there in earlier versions
    int earlierKind = 0;          // the kind of the list that he was in then
    Key place = Key::NONE;        // the last one that is known; 0: none

    // What opens by itself.
    PopupID leaderBoard{}, reward{}, wellDone{}, addedPoints{};

    // Templates.
    std::string_view button;               // on the island's shelf
    std::string_view playButton = "Play";  // of the island's buttons, which leads to what counts for it
    std::string_view announcement, guide, board, rows;
    std::string_view prize, participation;
    std::array<std::string_view, 3> podium = {};  // prizes of the first places, where they have their own

    // Not 0 once the player stands in a list of this run.
    [[nodiscard]] Key inList() const { return placed != Key::NONE ? placed : list; }
};

std::span<const LeagueRow> leagueRows();
