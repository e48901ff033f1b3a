#include "run/Trap.h"

#include "catalogue/TileColours.h"
#include "design/Playable.h"
#include "goals/GoalKinds.h"
#include "run/Trial.h"

#include <algorithm>

namespace {

enum Supply { none, fromTheStart, always };
Supply supplyOf(EPieceType tile, const LevelVariation& board) {
    return weightOf(tile, board.emitChance) > 0   ? always
           : weightOf(tile, board.initChance) > 0 ? fromTheStart
                                                  : none;
}

std::string inWords(const std::vector<Goal>& goals) {
    std::vector<std::string> words;
    for (const Goal& goal : goals) {
        const GoalKind* const kind = goalKindOf(goal.type);
        words.push_back(fmt::format("{} ({})", kind ? kind->name : enumName(goal.type), goal.count));
    }
    return fmt::format("{}", fmt::join(words, ", "));
}

// Makes a level that consists of this variation alone, as some players get it.
Level alone(const LevelVariation& board) {
    Level level;
    static_cast<LevelVariation&>(level) = board;
    return level;
}

}  // namespace

std::string trapIn(const LevelVariation& board) {
    if (board.turnsMax < 1) return "it has no moves";
    if (!board.goals) return {};
    if (board.goals->size() > mostGoals)
        return fmt::format("it has {} goals, and players see {}", board.goals->size(), mostGoals);
    const Level first = alone(board);
    const std::pair<std::string_view, Level> others[] = {
        {"second", withEasierTiles(first)}, {"hard", withHarderTiles(first)}};
    for (const auto& [tile, colour] : tileColours)
        if (isCollected(tile, board))
            for (const auto& [name, set] : others)
                if (supplyOf(tile, set) < supplyOf(tile, first))
                    return fmt::format("no {} tiles to collect in its {} set", colour, name);
    if (const std::string lack = inWords(outOfReach(first)); !lack.empty())
        return "nobody can win it. Missing at the end: " + lack;
    const auto chances = [](const Level& set) {
        return std::tie(set.initChance, set.emitChance, set.maxChance);
    };
    for (const auto& [name, set] : others)
        if (chances(set) != chances(first))
            if (const std::string lack = inWords(outOfReach(set)); !lack.empty())
                return fmt::format("nobody can win it with its {} set. Missing at the end: {}", name, lack);
    return {};
}

std::string hardshipIn(const LevelVariation& board, int number) {
    constexpr int games = 30;
    const std::string lack = inWords(missingAfter(games, alone(board), number));
    return lack.empty()
               ? lack
               : fmt::format("With {} moves a casual player won none of {} games. Missing at the end: {}",
                     board.turnsMax, games, lack);
}

Level publishableLevel(std::string_view text, std::string_view name) {
    Level level = playableLevel(text, name);
    const auto refuseTrap = [name](const LevelVariation& board, const std::string& which) {
        if (const std::string trap = trapIn(board); !trap.empty())
            throw DataError(fmt::format("{}{}: {}", name, which, trap));
    };
    refuseTrap(level, "");
    char letter = 'A';  // the level itself is variation A
    for (const LevelVariation& board : level.levelVariations.value_or(std::vector<LevelVariation>()))
        refuseTrap(board, fmt::format(", variation {}", ++letter));
    return level;
}
