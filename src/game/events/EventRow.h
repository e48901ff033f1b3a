#pragma once

#include "events/EventTypes.h"
#include "player/WhiteboardPredefinedId.h"

#include <array>
#include <span>
#include <string_view>

enum class PopupID : int;

// What differs between the live events and never changes: where each keeps its run in the player's state, and how it runs.
struct EventRow {
    using Key = WhiteboardPredefinedId;
    EventType type = EventType::UNDEFINED;
    Key goal = Key::NONE;        // what the player has reached in this run
    Key start = Key::NONE;       // when it began; 0: there was none yet
    Key length = Key::NONE;      // in seconds
    Key announced = Key::NONE;   // 1 once its popup was seen,
    bool announcedAnew = false;  // which it is in each run
    Key level = Key::NONE;       // of its own levels: each run begins with the first one
    Key renews = Key::NONE;      // who has reached everything may begin again then
    PopupID startPopup{};
    bool completable = false;     // over for who has opened all its chests
    bool localTime = false;       // runs by the player's own clock, else by UTC
    bool goalIsCapped = false;    // at the number of its chests
    bool othersPermit = false;    // a run needs the word of the feature that plays it
    Key rewardTaken = Key::NONE;  // of global events, of which one runs at a time: 0 while a reward waits
    // Templates.
    std::array<std::string_view, 3> elements = {};  // of how far the player is, by UIEVentsPopups
    std::string_view announcement = {}, guide = {};
    std::string_view button = {};  // on the island's shelf

    [[nodiscard]] bool global() const { return rewardTaken != Key::NONE; }
};

// In the order in which they are looked at and begin.
std::span<const EventRow> eventRows();
const EventRow& rowOf(EventType type);
