#pragma once

#include "level/Level.h"

// What nobody should ever get: a level that some players could never win, however they play. Whoever makes levels and whoever sends
// them out asks here.

// Players see so many goals. With another one they would lose with all ticked off.
inline constexpr std::size_t mostGoals = 3;

// What a board asks for and hides, or never gives, be it only to those who get another set of chances than the first: in words for
// its maker. Empty for a sound one. It is played to find out, for up to a third of a second where something lacks.
std::string trapIn(const LevelVariation& board);

// Why hardly anybody will win a board, as when a digit of its moves got lost: in words for its maker, who may have wanted it. Empty
// where a casual player wins at least one of 30 games. The number decides what is unlocked.
std::string hardshipIn(const LevelVariation& board, int number);

// Reads the text of a level that is going out, as `playableLevel` does for players. Throws DataError also for a trap in it or in
// one of its variations.
Level publishableLevel(std::string_view text, std::string_view name);
