#pragma once

#include "catalogue/PieceTypes.h"
#include "content/LocalNotificationsData.h"
#include "events/EventTypes.h"
#include "player/WhiteboardPredefinedId.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class PopupID : int;
struct EventsBallanceData;

// The points that a won level brings for an event that counts more than wins. Without a table there are none.
struct LevelPointRule {
    const FileMap<int, int>* byDifficulty = nullptr;
    // The points for each power-up that goes off: during the level, and in the feast after the win.
    const FileMap<EPieceType, int>*whilePlaying = nullptr, *inFeast = nullptr;
};

// The differences between the live events, which never change: where each keeps its run in the player's
// state, how it runs, what counts for it, who pays its chests, and how others tell of it.
struct EventRow {
    using Key = WhiteboardPredefinedId;
    EventType type = EventType::UNDEFINED;

    enum class Moved {
        byNobody,
        byWins,        // each won level counts, whether the event runs or not
        byWinsInARow,  // the same, but a lost level sets the count to 0
        byOwnWins,     // each level that the player wins while he takes part
        byPoints,      // by `points`
        byCups,        // of the arena
        byFeature,     // by the feature that plays it, through `goal` or `GameEventsManager::addPoints`
    } moved = Moved::byNobody;
    LevelPointRule (*points)(const EventsBallanceData&) = nullptr;
    enum class Paid {
        byNobody,
        atOnce,
        byFeature
    } paid = Paid::byNobody;     // atOnce: a chest pays as soon as it opens
    Key goal = Key::NONE;        // what the player has reached in this run
    Key start = Key::NONE;       // when the run began; 0: there was none yet
    Key length = Key::NONE;      // in seconds
    Key announced = Key::NONE;   // 1 once its popup was seen
    bool announcedAnew = false;  // each run opens the popup again
    Key level = Key::NONE;       // for events with own levels: the next one; each run begins with the first
    Key renews = Key::NONE;      // when somebody who has reached everything may begin again
    PopupID startPopup{};
    bool ownLevels = false;       // has its own levels, and can be played when all others are won
    bool completable = false;     // over for a player who has opened all its chests
    bool localTime = false;       // runs by the player's own clock, else by UTC
    bool goalIsCapped = false;    // `goal` is at most the number of chests
    bool othersPermit = false;    // a run begins only if the feature that plays it agrees
    Key rewardTaken = Key::NONE;  // for global events, of which one runs at a time: 0 while a reward waits
    // Templates.
    std::array<std::string_view, 3> elements = {};  // for the player's progress, by `UIEVentsPopups`
    std::string_view announcement = {}, guide = {};
    std::string_view button = {};  // on the island's shelf

    // The event's strip on the page of events that run or begin soon.
    struct Strip {
        int order = 0;
        std::string_view asset = {};
        Key place = Key::NONE;  // the player's place among others
        // The key of a value that isn't 0 once the player has a place. With NONE, his points decide.
        Key placed = Key::NONE;
        int placedFrom = 1;  // he has a place from this many points on

        [[nodiscard]] std::string key() const {
            return "Assets/Bundles/Quest/questStripes/EventStrips/" + std::string(asset);
        }
    } strip = {};

    // What the device says while the player is away.
    struct Reminder {
        using What = LocalNotificationsData::List LocalNotificationsData::*;
        What begins = nullptr, ends = nullptr;
        int fromLevel = 21, afterQuest = 210010;
    } reminder = {};
    bool silent = false;  // the device says nothing of it

    // How the event is reported to the back office.
    struct Report {
        std::string_view keyId = {}, name = {};
        // How the beginning of a run is reported. `withList`: the event has a list of players or clubs.
        enum { never, alone, withList, inCavern } begins = never;
        // Whether the player takes part as soon as a run begins. False: he has still to come into the list.
        bool begun = true;
        Key ended = Key::NONE;  // for events by the player's clock: the run whose end was reported last
        bool (*isCheckpoint)(int reached) = [](int) { return false; };
        bool opensChests = false;  // chests on the way are reported, too
    } report = {};

    // False for events that only sell or show something.
    [[nodiscard]] bool played() const { return goal != Key::NONE && startPopup != PopupID{}; }
    [[nodiscard]] bool countsLevels() const { return played() && !ownLevels; }
    [[nodiscard]] bool global() const { return rewardTaken != Key::NONE; }
    // Of the events by the player's clock only one runs at a time. The happy hour runs beside any other.
    [[nodiscard]] bool takesTurns() const { return localTime && type != EventType::HAPPY_HOUR; }
};

// All events, in the order in which they are looked at and begin.
std::span<const EventRow> eventRows();
const EventRow& rowOf(EventType type);  // for a type that has none: a row of defaults
std::vector<std::string> templatesOf(const EventRow& row);
// Names what the rows lack for their events to be played, and how to mend it.
std::vector<std::string> faultsOf(std::span<const EventRow> rows);
