#pragma once

#include "HeldMoment.h"
#include "RankedEvent.h"
#include "level/LevelTypes.h"

class Piece;
class SceneObject;
struct Level;
enum class LevelReason;

// The level in which something happened.
struct PlayedLevel {
    CoreGameType type = CoreGameType::Regular;
    int id = 0;
    int attempt = 1;
    LevelReason reason{};  // why the player plays it; only set in the event `read`
};

// The popups around a level to which features add something of their own.
enum class LevelPopup { beforeLevel, outOfMoves, quit, won };

// Events that happen in a level and around it.
struct LevelMoments {
    Event<Level&, const PlayedLevel&> read;  // listeners may still change the level for this attempt
    Event<const PlayedLevel&> started;
    HeldMoment beforeBoosters;  // raised before the chosen boosters are put on the board
    Event<> playBegins;         // the board is at rest with its boosters, and takes taps
    Event<> turnMade;
    Event<Piece&, Piece*> pieceGone;              // the piece, and the piece that hit it, if any
    Event<EPieceType, int&> powerUpExploded;      // listeners add the points that the power-up brings
    Event<int&> pearlExploded;                    // a pearl hits a piece; listeners add the piece's points
    Event<LevelPopup, SceneObject&> popupOpened;  // the popup and its root object

    // A level is won, and the player has got its reward. After the listeners have been called, the next level
    // becomes the current one. A single save holds this and all that the listeners have added.
    RankedEvent<const PlayedLevel&> won;
    Event<> wonAndSaved;  // the next level is the current one now
    Event<const PlayedLevel&> lost;
    Event<const PlayedLevel&> left;  // the player has left before his first move, which costs nothing
    HeldMoment beforeRetry;          // raised before another attempt is offered, if there is a life for it
    HeldMoment beforeIsland;         // raised before a won level leads back to the island
    Event<> cleared;  // all objects of the level are removed, at its end and before another attempt

    // The events below are for statistics. They name products by the back office's numbers.
    Event<const BoosterMap&, const BoosterMap&> boostersChosen;  // those from the stock, then unlimited ones
    // More moves were bought, and these power-ups came with them.
    Event<const std::vector<EPieceType>&> goesOn;
    Event<EPieceType> powerUpMade, powerUpWentOff;
    Event<int> powerUpsOfTurn;  // how many power-ups went off in one turn
    Event<> pearlsJoined;
    Event<std::string_view> boosterUsed;
    Event<std::string_view, int> productEarned;  // the product and how many, from popped pieces
};
