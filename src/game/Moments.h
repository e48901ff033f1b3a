#pragma once

#include "base/Event.h"
#include "level/LevelTypes.h"

#include <array>
#include <deque>

class Piece;
class SceneObject;
struct Level;

enum class PlayerQuorbOutcome { NotPlayed, Lost, Won };

// Which level something happened in.
struct PlayedLevel {
    CoreGameType type = CoreGameType::Regular;
    int id = 0;
    int attempt = 1;
};

// The popups around a level to which features add something of their own.
enum class LevelPopup { beforeLevel, outOfMoves, quit, won };

// When a listener hears of a moment, where its place among the others matters.
enum class Rank { first, normal, last };

template <class... Args>
class RankedEvent {
public:
    template <class... Handler>
    HandlerId connect(Handler&&... handler) {
        return at(Rank::normal).connect(std::forward<Handler>(handler)...);
    }
    [[nodiscard]] Event<Args...>& at(Rank rank) { return m_byRank[static_cast<std::size_t>(rank)]; }
    void operator()(Args... args) const {
        for (const Event<Args...>& each : m_byRank) each(args...);
    }

private:
    std::array<Event<Args...>, 3> m_byRank;
};

// A moment that waits for its listeners: whoever needs time keeps `goOn` and calls it once when it is done. They are asked
// one after the other; one whose owner is gone is skipped.
class HeldMoment {
public:
    using GoOn = std::function<void()>;
    void connect(const Tracked& owner, std::function<void(GoOn goOn)> handler);
    void operator()(const Tracked& whoWaits, GoOn then) const;

private:
    struct Handler {
        LifeToken owner;
        std::function<void(GoOn)> call;
    };
    static void next(std::deque<Handler> left, const LifeToken& whoWaits, const GoOn& then);
    std::deque<Handler> m_handlers;
};

// What happens in the game, for whoever wants to hear of it.
struct Moments {
    Event<Level&, const PlayedLevel&> levelRead;  // and may still be changed for this time
    Event<const PlayedLevel&> levelStarted;
    Event<> playBegins;    // the board is at rest with its boosters, and takes taps
    Event<> levelCleared;  // a level goes, with all that was made for it; also before another try
    Event<> turnMade;
    Event<Piece&, Piece*> pieceGone;              // and what hit it, if anything
    Event<EPieceType, int&> powerUpExploded;      // listeners add the points that are to fly from it,
    Event<int&> pearlExploded;                    // and from what a pearl hits
    Event<LevelPopup, SceneObject&> popupOpened;  // one around a level, with its root
    HeldMoment beforeBoosters, beforeRetry;       // they are put on the board; the next attempt is offered

    // The level has paid already. Its number moves on afterwards, and one save holds all that listeners add.
    RankedEvent<const PlayedLevel&> levelWon;
    Event<const PlayedLevel&> levelLost;
    Event<const PlayedLevel&> levelLeft;  // before the first move, so that nothing is lost

    Event<> saved;                            // the file holds the player's state as it is now
    Event<PlayerQuorbOutcome> backFromLevel;  // after the cavern no island is shown
    RankedEvent<int> islandShown;             // for the how-manieth time
    Event<> islandHidden;
    Event<> playerRenamed;
    // A step on the player's way, for the statistics; which one.
    Event<std::string_view, std::string_view> progressMade;
};
