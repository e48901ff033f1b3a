#pragma once

#include "leagues/LeagueRow.h"

// What differs between the events that the members of a club play together.
struct ClubEventRow {
    using Key = WhiteboardPredefinedId;
    LeagueRow list;  // what all events have in which somebody stands in a list
    // The club for which the player takes part: the last one in which he was seen while the event ran, or -1. None: whoever has
    // points takes part.
    Key validClub = Key::NONE;

    // Templates.
    std::string_view outOfClub;  // for who has no club while it runs
    std::string_view leaving;    // asks who wants to leave his club, and would lose something
};

std::span<const ClubEventRow> clubEventRows();
