#pragma once

#include "design/Level.h"

// Finds levels that some players could never win, however they play. The level editor and publishing
// use this.

// The most goals that players see. With one more goal, players would lose although all goals that they see
// are reached.
inline constexpr std::size_t mostGoals = 3;

// Says in words for the level's maker why some players can never win this board. These may be only the
// players who get its second or third set of chances. Empty when all players can win. The board is played to
// find out, which takes up to a third of a second if pieces are missing.
std::string trapIn(const LevelVariation& board);

// Says in words for the level's maker why hardly anybody will win this board, for instance because a digit of
// its moves is missing. It is only a warning, because the maker may have wanted it. Empty if a casual player
// wins at least one of 30 games. The level's number decides which pieces are unlocked.
std::string hardshipIn(const LevelVariation& board, int number);

// Reads the text of a level before it is published. Throws DataError like `playableLevel`, and also when
// `trapIn` finds something in the level or one of its variations.
Level publishableLevel(std::string_view text, std::string_view name);
