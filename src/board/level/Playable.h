#pragma once

#include "level/Level.h"

#include <functional>

// Reads the text of a level that is to reach players. Throws DataError when nobody could play it, or some of them couldn't:
// they would refuse the whole zip it comes in.
Level playableLevel(std::string_view text, std::string_view name);

// The same for one that is only going out: also when some players would lose it however they play (`trapIn`).
Level publishableLevel(std::string_view text, std::string_view name);

// Whether that holds for the level, or for one of its variations, that a part of the players gets instead.
bool somePlayersGet(const Level& level, const std::function<bool(const LevelVariation&)>& board);

// Players see so many goals. With another one they would lose with all ticked off.
inline constexpr std::size_t mostGoals = 3;

// What a board asks for and hides, or keeps from whoever gets another set of chances than the first. Empty for a sound one, also
// where no set brings a colour: a snail may do so.
std::string trapIn(const LevelVariation& board);
