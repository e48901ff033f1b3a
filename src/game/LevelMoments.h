#pragma once

#include "HeldMoment.h"
#include "RankedEvent.h"
#include "level/LevelTypes.h"

class Piece;
class SceneObject;
struct Level;
enum class LevelReason;

// Which level something happened in.
struct PlayedLevel {
    CoreGameType type = CoreGameType::Regular;
    int id = 0;
    int attempt = 1;
    LevelReason reason{};  // why it is played; told when it is read
};

// The popups around a level to which features add something of their own.
enum class LevelPopup { beforeLevel, outOfMoves, quit, won };

// What happens in a level and around it, for whoever wants to hear of it.
struct LevelMoments {
    Event<Level&, const PlayedLevel&> read;  // it may still be changed for this time
    Event<const PlayedLevel&> started;
    HeldMoment beforeBoosters;  // they are put on the board
    Event<> playBegins;         // the board is at rest with its boosters, and takes taps
    Event<> turnMade;
    Event<Piece&, Piece*> pieceGone;              // with what hit it, if anything
    Event<EPieceType, int&> powerUpExploded;      // listeners add the points that are to fly from it
    Event<int&> pearlExploded;                    // the same for what a pearl hits
    Event<LevelPopup, SceneObject&> popupOpened;  // one around a level, with its root

    // The level has paid already. Its number moves on afterwards, and one save holds all that listeners add.
    RankedEvent<const PlayedLevel&> won;
    Event<> wonAndSaved;  // the level's number has moved on
    Event<const PlayedLevel&> lost;
    Event<const PlayedLevel&> left;  // before the first move, so that nothing is lost
    HeldMoment beforeRetry;          // there is a next attempt and a life for it; it is offered then
    HeldMoment beforeIsland;         // a won level leads back to it
    Event<> cleared;                 // all that was made for the level goes; also before another try

    // For whoever keeps count. Products are named by the back office's numbers.
    Event<const BoosterMap&, const BoosterMap&> boostersChosen;  // before the level; those without end
    // More moves were bought; the power-ups that came with them.
    Event<const std::vector<EPieceType>&> goesOn;
    Event<EPieceType> powerUpMade, powerUpWentOff;
    Event<int> powerUpsOfTurn;  // so many have gone off together
    Event<> pearlsJoined;
    Event<std::string_view> boosterUsed;
    Event<std::string_view, int> productEarned;  // by what was popped
};
