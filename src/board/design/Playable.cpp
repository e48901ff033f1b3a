#include "design/Playable.h"

#include "catalogue/TileColours.h"

#include <algorithm>

namespace {

bool hasColour(const Chances& chances) {
    return std::ranges::any_of(
        tileColours, [&](const auto& colour) { return weightOf(colour.first, chances) > 0; });
}

void checkPlayable(const LevelVariation& board, std::string_view name) {
    const auto hasCells = [](const auto& column) {
        return std::ranges::any_of(column, [](const auto& cell) { return cell.has_value(); });
    };
    if (!board.slots || std::ranges::none_of(*board.slots, hasCells))
        throw DataError(fmt::format("{}: its board is empty", name));
    // Some players get the second or third chances in place of the first ones, if the level has them.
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

bool somePlayersGet(const Level& level, const std::function<bool(const LevelVariation&)>& board) {
    return board(level) || (level.levelVariations && std::ranges::any_of(*level.levelVariations, board));
}

int weightOf(EPieceType tile, const Chances& among) {
    const auto place = static_cast<std::size_t>(PieceTypeToChanceType(tile));
    return among && place < among->size() ? (*among)[place] : 0;
}

bool isCollected(EPieceType tile, const LevelVariation& board) {
    return std::ranges::find(*board.goals, tile, &Goal::type) != board.goals->end() ||
           (board.blankets && std::ranges::any_of(*board.blankets, [tile](std::uint32_t blanket) {
               return Level::UnpackBlanketFromInt(blanket).goalType == tile;
           }));
}
