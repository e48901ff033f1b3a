#pragma once

#include "data/FileMap.h"
#include "player/WhiteboardPredefinedId.h"

#include <vector>

enum class EPieceType : int;

// Which levels are played: the island's, the arena's, the cavern's.
enum class CoreGameType { Regular, Legendary, VesperCavern, Undefined };

enum class PlayerQuorbOutcome { NotPlayed, Lost, Won };

// What the player is offered when the moves run out, one step after the other.
enum class LevelContinueState {
    DEFAULT,
    DEFAULT_BOMB,
    DEFAULT_PICKAXE,
    OUT_OF_MOVE_TIME_4,
    OUT_OF_MOVE_TIME_5,
    OUT_OF_MOVE_TIME_6,
    OUT_OF_MOVE_TIME_7,
    MAX_VALUE,
};

// The pieces that each booster puts on the board, keyed by the value that counts its stock.
using BoosterMap = FileMap<WhiteboardPredefinedId, std::vector<EPieceType>>;
