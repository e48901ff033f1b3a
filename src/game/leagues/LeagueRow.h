#pragma once

#include "events/EventTypes.h"
#include "player/WhiteboardPredefinedId.h"

#include <array>
#include <span>
#include <string_view>

enum class PopupID : int;
struct Reason;

// The differences between the events in which players compete for a place. `LeagueEventController` does
// what they have in common.
struct LeagueRow {
    using Key = WhiteboardPredefinedId;
    EventType event = EventType::UNDEFINED;
    std::string_view report;  // the beginning of the event's crash reports
    const Reason& prizeWhy;
    // Whether players compete within their league, and rise and fall. The arena has no leagues.
    bool leagues = true;
    bool giftOnEntry = true;  // coming into the list brings the placement chest

    // Entries of the player's state.
    Key rewardTaken = Key::NONE;  // 1: the player has his reward, or gets none
    Key placed = Key::NONE;       // 1 once the player is in this run's list; NONE: `list` says so
    Key list = Key::NONE;         // the list's id on the server
    Key earlierId = Key::NONE;    // the player's id on the server in earlier versions
    int earlierKind = 0;          // the server's number for the kind of list that `earlierId` belongs to
    Key place = Key::NONE;        // the player's last known place; 0: none

    // Popups that open by themselves.
    PopupID leaderBoard{}, reward{}, wellDone{}, addedPoints{};

    // Templates.
    std::string_view button;               // on the island's shelf
    std::string_view playButton = "Play";  // the island's button for the levels that bring points
    std::string_view announcement, guide, board, rows;
    std::string_view prize, participation;
    // Templates for the prizes of the first three places, if they have their own.
    std::array<std::string_view, 3> podium = {};

    // The entry that isn't 0 once the player stands in a list of this run.
    [[nodiscard]] Key inList() const { return placed != Key::NONE ? placed : list; }
};

std::span<const LeagueRow> leagueRows();
