#pragma once

#include "catalogue/ElementRule.h"
#include "goals/GoalKinds.h"
#include "level/Level.h"

#include <array>
#include <span>

namespace Quorb {
class Editor;
}

// The numbers of a level as one types them. Each group takes them out of a level and writes them
// back; what it has no row for stays in the level as it is.

// Moves, and what is to be collected.
struct GoalsProperty {
    int moves = 1;
    std::vector<int> counts = std::vector<int>(goalKinds().size());  // by kind

    void FromLevel(const Level& level);
    void ToLevel(Level& level) const;
    void Reset();
    // How many pieces on the board count for the goal.
    [[nodiscard]] static int CalculateBlockerGoalCount(const Quorb::Editor& editor, const GoalKind& goal);
};

// Which random tiles come at the start, which later, and how many of them at most. A level has a
// second set for players who have lost it, and a hard one for players who find it too easy.
struct ChanceCollection {
    static constexpr std::size_t kinds = static_cast<std::size_t>(EChanceType::CHANCE_MAX) - 1;
    static constexpr std::size_t listsOfSet = 3;
    struct Column {
        std::string_view name;
        Chances Level::*list, Level::*otherwise;  // what holds where a level has no such list
    };
    [[nodiscard]] static std::span<const Column> columns();

    using Weights = std::array<int, kinds>;
    std::vector<Weights> numbers = std::vector<Weights>(columns().size());
    int replaysForChance2 = 0;

    // Changes a number as somebody types it. Lists of the other sets that are the same as the one
    // of the first set change with it. A kind that comes into the first set, or goes from it, does
    // so in all of them: else players who have lost would get colours that were taken out, and none
    // of a new one.
    void type(std::size_t column, std::size_t kind, int number);
    void FromLevel(const Level& level);
    void ToLevel(Level& level) const;
    void Reset();
    // After how many tries the second set comes, if the level doesn't say so.
    [[nodiscard]] static int defaultSecondChanceCount(int levelNumber);
};

// How many tiles make a power-up, and how far it charges the chibi.
struct PowerUpsProp {
    static constexpr std::array kinds = {EPieceType::DIAMOND_5, EPieceType::DIAMOND_9,
        EPieceType::LINE_1_ROCKET_EITHER, EPieceType::LINE_3_ROCKET_EITHER};
    std::array<int, kinds.size()> pieces{}, fill{};

    void FromLevel(const Level& level);
    void ToLevel(Level& level) const;
};
