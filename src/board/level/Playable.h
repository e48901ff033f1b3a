#pragma once

#include "level/Level.h"

#include <functional>

// Reads the text of a level that is to reach players. Throws DataError when nobody could play it, or some of them couldn't:
// they would refuse the whole zip it comes in.
Level playableLevel(std::string_view text, std::string_view name);

// Whether something holds for the level, or for one of its variations, that a part of the players gets instead.
bool somePlayersGet(const Level& level, const std::function<bool(const LevelVariation&)>& board);

// The share of a tile among them; 0 for one that doesn't come.
int weightOf(EPieceType tile, const Chances& among);
