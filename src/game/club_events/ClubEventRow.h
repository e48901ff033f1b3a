#pragma once

#include "clubs/Clubs.h"
#include "leagues/LeagueRow.h"

// The differences between the events that the members of a club play together.
struct ClubEventRow {
    using Key = WhiteboardPredefinedId;
    LeagueRow list;  // what events with a list of players have in common
    Clubs::Clubs::Action listCame{};
    void (Clubs::Clubs::*askForList)(std::int64_t run) = nullptr;

    // The club for which the player takes part: the last one in which he was seen while the event ran, or -1.
    // With NONE, every player with points takes part.
    Key validClub = Key::NONE;
    Key attempts = Key::NONE;  // the player's attempts; points count only while some are left
    Key found = Key::NONE;     // the counter for the first kind of relics; those for the other kinds follow

    bool anyClub = false;       // members get the prize in any club, not only in `validClub`
    bool pointsNeeded = false;  // no prize without points
    bool toldAsPlaced = false;  // the beginning is reported when the player comes into the list
    int lastWithPrize = 3;      // the last place with which a club wins; others get a prize for taking part
    int withoutClub = 5;        // the place by which a player without a club is rewarded
    // What the island's button opens for a member.
    enum class Button { list, newsFirst, newsAlways } leadsTo = Button::list;

    // Templates.
    std::string_view outOfClub;       // for a player without a club while the event runs
    std::string_view kicked = {};     // for a player with points whom his club has removed
    std::string_view leaving;         // asks a player who would lose something by leaving
    std::string_view clubRows = {};   // rows of clubs; those in `list` are of members
    std::string_view nearPrize = {};  // for members of a winning club who lack points; empty: as for others
};

std::span<const ClubEventRow> clubEventRows();
