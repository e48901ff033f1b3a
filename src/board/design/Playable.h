#pragma once

#include "design/Level.h"

#include <functional>

// Reads the text of a level for players. Throws DataError if any player couldn't play it: the game would
// refuse the whole zip that contains it.
Level playableLevel(std::string_view text, std::string_view name);

// Whether the test `board` is true for the level, or for one of the variations that some players get instead.
bool somePlayersGet(const Level& level, const std::function<bool(const LevelVariation&)>& board);

// The weight of a tile in these chances; 0 for a tile that never comes.
int weightOf(EPieceType tile, const Chances& among);
// Whether a goal or a blanket of the board collects the tile.
bool isCollected(EPieceType tile, const LevelVariation& board);
