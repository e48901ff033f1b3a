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

// What a won level brings for an event that counts more than wins. None: nothing.
struct LevelPointRule {
    const FileMap<int, int>* byDifficulty = nullptr;
    const FileMap<EPieceType, int>*whilePlaying = nullptr, *inFeast = nullptr;  // for each that goes off
};

// What differs between the live events and never changes: where each keeps its run in the player's state, how it runs, what moves and
// pays it, and how others tell of it.
struct EventRow {
    using Key = WhiteboardPredefinedId;
    EventType type = EventType::UNDEFINED;

    enum class Moved {
        byNobody,
        byWins,        // each won level is one, whether it runs or not
        byWinsInARow,  // the same, but a lost level takes them all
        byOwnWins,     // each that the player wins while he takes part
        byPoints,      // by `points`
        byCups,        // of the arena
        byFeature,     // by that which plays it, through `goal` or `GameEventsManager::addPoints`
    } moved = Moved::byNobody;
    LevelPointRule (*points)(const EventsBallanceData&) = nullptr;
    enum class Paid {
        byNobody,
        atOnce,
        byFeature
    } paid = Paid::byNobody;     // at once: what an open chest holds
    Key goal = Key::NONE;        // what the player has reached in this run
    Key start = Key::NONE;       // when it began; 0: there was none yet
    Key length = Key::NONE;      // in seconds
    Key announced = Key::NONE;   // 1 once its popup was seen
    bool announcedAnew = false;  // each run opens it again
    Key level = Key::NONE;       // of its own levels: each run begins with the first one
    Key renews = Key::NONE;      // when somebody who has reached everything may begin again
    PopupID startPopup{};
    bool ownLevels = false;       // it can be played when all others are won
    bool completable = false;     // over for who has opened all its chests
    bool localTime = false;       // runs by the player's own clock, else by UTC
    bool goalIsCapped = false;    // at the number of its chests
    bool othersPermit = false;    // a run needs the word of the feature that plays it
    Key rewardTaken = Key::NONE;  // of global events, of which one runs at a time: 0 while a reward waits
    // Templates.
    std::array<std::string_view, 3> elements = {};  // of how far the player is, by UIEVentsPopups
    std::string_view announcement = {}, guide = {};
    std::string_view button = {};  // on the island's shelf

    // On the page of events: what begins soon, and what runs.
    struct Strip {
        int order = 0;
        std::string_view asset = {};
        Key place = Key::NONE;   // the player's among others
        Key placed = Key::NONE;  // says that he has one; none: his points say it
        int placedFrom = 1;      // so many points do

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
    bool silent = false;  // it says nothing

    // How the back office hears of it.
    struct Report {
        std::string_view keyId = {}, name = {};
        enum { never, alone, withList, inCavern } begins = never;  // `withList`: of players or clubs
        bool begun = true;                                         // false: the player isn't among others yet
        Key ended = Key::NONE;  // of those that run by his own clock: the run whose end was told last
        bool (*isCheckpoint)(int reached) = [](int) { return false; };
        bool opensChests = false;  // on the way
    } report = {};

    // Others are for sale, or to be seen.
    [[nodiscard]] bool played() const { return goal != Key::NONE && startPopup != PopupID{}; }
    [[nodiscard]] bool countsLevels() const { return played() && !ownLevels; }
    [[nodiscard]] bool global() const { return rewardTaken != Key::NONE; }
    // Of those by the player's clock one runs at a time. The happy hour runs beside any other.
    [[nodiscard]] bool takesTurns() const { return localTime && type != EventType::HAPPY_HOUR; }
};

// In the order in which they are looked at and begin.
std::span<const EventRow> eventRows();
const EventRow& rowOf(EventType type);  // one with all defaults for a type that has none
// What each lacks to be played, named with its cure.
std::vector<std::string> templatesOf(const EventRow& row);
std::vector<std::string> faultsOf(std::span<const EventRow> rows);
