#pragma once

#include "app/WhiteboardIds.h"
#include "catalogue/PieceTypes.h"
#include "data/FileMap.h"

#include <vector>

// Which levels are played: the island's, the arena's, the cavern's.
enum class CoreGameType { Regular, Legendary, VesperCavern, Undefined };

// What boosters put on the board, by the value that counts them.
using BoosterMap = FileMap<WhiteboardPredefinedId, std::vector<EPieceType>>;
