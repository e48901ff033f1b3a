#pragma once

#include "level/Level.h"

// Finds levels that some players could never win, however they play. Whoever makes levels and
// whoever sends them out asks here.

// The most goals that players see. With one more they would lose although all that they see are ticked off.
inline constexpr std::size_t mostGoals = 3;

// Why some players can never win a board, in words for its maker; empty for a sound one. They may
// be only those who get another set of chances than the first. The board is played to find out, for
// up to a third of a second where something lacks.
std::string trapIn(const LevelVariation& board);

// Why hardly anybody will win a board, for instance because a digit of its moves got lost: in words
// for its maker, who may have wanted it. Empty if a casual player wins at least one of 30 games.
// The level's number decides what is unlocked.
std::string hardshipIn(const LevelVariation& board, int number);

// Reads the text of a level that is about to be published, as `playableLevel` does for players.
// Throws DataError also for what `trapIn` finds in it or in one of its variations.
Level publishableLevel(std::string_view text, std::string_view name);
