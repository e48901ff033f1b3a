#pragma once

#include "level/Level.h"

#include <functional>

// Reads the text of a level that is to reach players. Throws DataError if any of them couldn't play
// it, because the game would refuse the whole zip that the level comes in.
Level playableLevel(std::string_view text, std::string_view name);

// Whether `board` holds for the level, or for one of the variations that some players get instead.
bool somePlayersGet(const Level& level, const std::function<bool(const LevelVariation&)>& board);

// The weight of a tile in these chances; 0 for a tile that never comes.
int weightOf(EPieceType tile, const Chances& among);
