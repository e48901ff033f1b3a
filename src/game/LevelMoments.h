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
    LevelReason reason{};  // why it is played; set in `read` alone
};

// The popups around a level to which features add something of their own.
enum class LevelPopup { beforeLevel, outOfMoves, quit, won };

// What happens in a level and around it, for whoever wants to hear of it.
struct LevelMoments {
    Event<Level&, const PlayedLevel&> read;  // listeners may still change the level, for this time
    Event<const PlayedLevel&> started;
    HeldMoment beforeBoosters;  // the chosen boosters are put on the board after it
    Event<> playBegins;         // the board is at rest with its boosters, and takes taps
    Event<> turnMade;
    Event<Piece&, Piece*> pieceGone;              // with what hit it, if anything
    Event<EPieceType, int&> powerUpExploded;      // listeners add the points that are to fly from it
    Event<int&> pearlExploded;                    // the same for the pieces that a pearl hits
    Event<LevelPopup, SceneObject&> popupOpened;  // with the popup's root

    // The level has paid already. After this moment its number moves on, and one save holds all
    // that listeners have added.
    RankedEvent<const PlayedLevel&> won;
    Event<> wonAndSaved;  // the level's number has moved on
    Event<const PlayedLevel&> lost;
    Event<const PlayedLevel&> left;  // before the first move, so that nothing is lost
    HeldMoment beforeRetry;          // before another attempt is offered, if there is a life for it
    HeldMoment beforeIsland;         // before a won level leads back to the island
    Event<> cleared;                 // all that was made for the level is removed; also before another try

    // All that follows is for whoever keeps count. Products are named by the back office's numbers.
    Event<const BoosterMap&, const BoosterMap&> boostersChosen;  // before the level; then the unlimited ones
    // More moves were bought, and these power-ups came with them.
    Event<const std::vector<EPieceType>&> goesOn;
    Event<EPieceType> powerUpMade, powerUpWentOff;
    Event<int> powerUpsOfTurn;  // so many have gone off together
    Event<> pearlsJoined;
    Event<std::string_view> boosterUsed;
    Event<std::string_view, int> productEarned;  // the product and how many, from popped pieces
};
