#include "run/Trap.h"

#include "catalogue/TileColours.h"
#include "goals/GoalKinds.h"
#include "level/Playable.h"
#include "run/Trial.h"

#include <algorithm>

namespace {

enum Supply { none, fromTheStart, always };
Supply supplyOf(EPieceType tile, const LevelVariation& board) {
    return weightOf(tile, board.emitChance) > 0   ? always
           : weightOf(tile, board.initChance) > 0 ? fromTheStart
                                                  : none;
}

bool isCollected(EPieceType tile, const LevelVariation& board) {  // for a goal, or for a blanket
    return std::ranges::find(*board.goals, tile, &Goal::type) != board.goals->end() ||
           (board.blankets && std::ranges::any_of(*board.blankets, [tile](std::uint32_t blanket) {
               return Level::UnpackBlanketFromInt(blanket).goalType == tile;
           }));
}

std::string lackOf(const Level& level) {
    std::vector<std::string> lacks;
    for (const Goal& goal : outOfReach(level)) {
        const GoalKind* const kind = goalKindOf(goal.type);
        lacks.push_back(fmt::format("{} ({})", kind ? kind->name : enumName(goal.type), goal.count));
    }
    return fmt::format("{}", fmt::join(lacks, ", "));
}

}  // namespace

std::string trapIn(const LevelVariation& board) {
    if (!board.goals) return {};
    if (board.goals->size() > mostGoals)
        return fmt::format("it has {} goals, and players see {}", board.goals->size(), mostGoals);
    Level first;
    static_cast<LevelVariation&>(first) = board;
    const std::pair<std::string_view, Level> others[] = {
        {"second", withEasierTiles(first)}, {"hard", withHarderTiles(first)}};
    for (const auto& [tile, colour] : tileColours)
        if (isCollected(tile, board))
            for (const auto& [name, set] : others)
                if (supplyOf(tile, set) < supplyOf(tile, first))
                    return fmt::format("no {} tiles to collect in its {} set", colour, name);
    if (const std::string lack = lackOf(first); !lack.empty())
        return "nobody can win it. Missing at the end: " + lack;
    const auto chances = [](const Level& set) {
        return std::tie(set.initChance, set.emitChance, set.maxChance);
    };
    for (const auto& [name, set] : others)
        if (chances(set) != chances(first))
            if (const std::string lack = lackOf(set); !lack.empty())
                return fmt::format("nobody can win it with its {} set. Missing at the end: {}", name, lack);
    return {};
}

Level publishableLevel(std::string_view text, std::string_view name) {
    Level level = playableLevel(text, name);
    const auto refuseTrap = [name](const LevelVariation& board, const std::string& which) {
        if (const std::string trap = trapIn(board); !trap.empty())
            throw DataError(fmt::format("{}{}: {}", name, which, trap));
    };
    refuseTrap(level, "");
    char letter = 'A';  // the level itself
    for (const LevelVariation& board : level.levelVariations.value_or(std::vector<LevelVariation>()))
        refuseTrap(board, fmt::format(", variation {}", ++letter));
    return level;
}
