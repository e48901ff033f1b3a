#include "level/Playable.h"

#include "catalogue/TileColours.h"

#include <algorithm>

namespace {

int weightOf(const Chances& chances, EPieceType tile) {
    const auto place = static_cast<std::size_t>(PieceTypeToChanceType(tile));
    return chances && place < chances->size() ? (*chances)[place] : 0;
}

bool hasColour(const Chances& chances) {
    return std::ranges::any_of(
        tileColours, [&](const auto& colour) { return weightOf(chances, colour.first) > 0; });
}

void checkPlayable(const LevelVariation& board, std::string_view name) {
    const auto hasCells = [](const auto& column) {
        return std::ranges::any_of(column, [](const auto& cell) { return cell.has_value(); });
    };
    if (!board.slots || std::ranges::none_of(*board.slots, hasCells))
        throw DataError(fmt::format("{}: its board is empty", name));
    // The other two take the place of the first for some players, where they are given.
    if (!hasColour(board.emitChance) || (board.emit2Chance && !hasColour(board.emit2Chance)) ||
        (board.emit3Chance && !hasColour(board.emit3Chance)))
        throw DataError(fmt::format("{}: no colours come to its board", name));
}

}  // namespace

Level playableLevel(std::string_view text, std::string_view name) {
    Level level = Level::FromJson(text, name);
    checkPlayable(level, name);
    if (level.levelVariations)
        for (const LevelVariation& board : *level.levelVariations) checkPlayable(board, name);
    return level;
}

Level publishableLevel(std::string_view text, std::string_view name) {
    Level level = playableLevel(text, name);
    std::string trap;
    if (somePlayersGet(level, [&](const LevelVariation& board) { return !(trap = trapIn(board)).empty(); }))
        throw DataError(fmt::format("{}: {}", name, trap));
    return level;
}

bool somePlayersGet(const Level& level, const std::function<bool(const LevelVariation&)>& board) {
    return board(level) || (level.levelVariations && std::ranges::any_of(*level.levelVariations, board));
}

std::string trapIn(const LevelVariation& board) {
    if (!board.goals) return {};
    if (board.goals->size() > mostGoals)
        return fmt::format("it has {} goals, and players see {}", board.goals->size(), mostGoals);
    // Where a set lacks a list, that of the first one holds; the hard one counts only as a whole.
    struct Set {
        std::string_view name;
        const Chances &fill, &refill;
    };
    const bool hasHard = board.init3Chance && board.emit3Chance && board.max3Chance;
    const Set first{"first", board.initChance, board.emitChance};
    const Set others[] = {{"second", board.init2Chance ? board.init2Chance : first.fill,
                              board.emit2Chance ? board.emit2Chance : first.refill},
        {"hard", hasHard ? board.init3Chance : first.fill, hasHard ? board.emit3Chance : first.refill}};
    enum Supply { none, fromTheStart, always };
    const auto supply = [](const Set& set, EPieceType tile) {
        return weightOf(set.refill, tile) > 0 ? always : weightOf(set.fill, tile) > 0 ? fromTheStart : none;
    };
    const auto isCollected = [&board](EPieceType tile) {  // for a goal, or for a blanket
        return std::ranges::find(*board.goals, tile, &Goal::type) != board.goals->end() ||
               (board.blankets && std::ranges::any_of(*board.blankets, [tile](std::uint32_t blanket) {
                   return Level::UnpackBlanketFromInt(blanket).goalType == tile;
               }));
    };
    for (const auto& [tile, colour] : tileColours)
        if (isCollected(tile))
            for (const Set& set : others)
                if (supply(set, tile) < supply(first, tile))
                    return fmt::format("no {} tiles to collect in its {} set", colour, set.name);
    return {};
}
