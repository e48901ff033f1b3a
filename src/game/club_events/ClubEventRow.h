#pragma once

#include "clubs/Clubs.h"
#include "leagues/LeagueRow.h"

// What differs between the events that the members of a club play together.
struct ClubEventRow {
    using Key = WhiteboardPredefinedId;
    LeagueRow list;  // what all events have in which somebody stands in a list
    Clubs::Clubs::Action listCame{};
    void (Clubs::Clubs::*askForList)(std::int64_t run) = nullptr;

    // The club for which the player takes part: the last one in which he was seen while the event ran, or -1. None: whoever has
    // points takes part.
    Key validClub = Key::NONE;
    Key attempts = Key::NONE;  // points count while he has some left
    Key found = Key::NONE;     // the first of as many counters as there are kinds of relics

    bool anyClub = false;       // rewarded by the place of the club in which he is by then
    bool pointsNeeded = false;  // who has brought nothing gets nothing
    bool toldAsPlaced = false;  // that he is in is told when he is, not when it begins
    int lastWithPrize = 3;      // of the clubs; those behind have taken part
    int withoutClub = 5;        // the place by which somebody without a club is rewarded
    enum class Button { list, newsFirst, newsAlways } leadsTo = Button::list;  // on the island, for a member

    // Templates.
    std::string_view outOfClub;       // for who has no club while it runs
    std::string_view kicked = {};     // for who was sent away and has points
    std::string_view leaving;         // asks who wants to leave his club, and would lose something
    std::string_view clubRows = {};   // of the clubs; those of `list` are of the members
    std::string_view nearPrize = {};  // took part in one of the first clubs; none: as for others
};

std::span<const ClubEventRow> clubEventRows();
