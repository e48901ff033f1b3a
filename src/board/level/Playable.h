#pragma once

#include "level/Level.h"

#include <algorithm>
#include <functional>

// Reads the text of a level that is to reach players. Throws DataError when nobody could play it, or some of them couldn't:
// they would refuse the whole zip it comes in.
inline Level playableLevel(std::string_view text, std::string_view name) {
    Level level = Level::FromJson(text, name);
    const auto hasCells = [](const auto& column) {
        return std::ranges::any_of(column, [](const auto& cell) { return cell.has_value(); });
    };
    const auto hasColour = [](const Chances& chances) {
        for (int colour = int(EChanceType::CHANCE_BALL_RED); colour <= int(EChanceType::CHANCE_BALL_ORANGE);
             ++colour)
            if (static_cast<std::size_t>(colour) < chances->size() && chances->at(std::size_t(colour)) > 0)
                return true;
        return false;
    };
    const auto check = [&](const LevelVariation& board) {
        if (!board.slots || std::ranges::none_of(*board.slots, hasCells))
            throw DataError(fmt::format("{}: its board is empty", name));
        // The other two take the place of the first for some players, where they are given.
        if (!board.emitChance || !hasColour(board.emitChance) ||
            (board.emit2Chance && !hasColour(board.emit2Chance)) ||
            (board.emit3Chance && !hasColour(board.emit3Chance)))
            throw DataError(fmt::format("{}: no colours come to its board", name));
    };
    check(level);
    if (level.levelVariations) std::ranges::for_each(*level.levelVariations, check);
    return level;
}

// Whether that holds for the level, or for one of its variations, that a part of the players gets instead.
inline bool somePlayersGet(const Level& level, const std::function<bool(const LevelVariation&)>& board) {
    return board(level) || (level.levelVariations && std::ranges::any_of(*level.levelVariations, board));
}

// Players see so many goals. With another one they would lose with all ticked off.
inline constexpr std::size_t mostGoals = 3;
inline bool hidesGoals(const Level& level) {
    return somePlayersGet(
        level, [](const LevelVariation& board) { return board.goals && board.goals->size() > mostGoals; });
}
