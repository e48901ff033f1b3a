#pragma once

#include "catalogue/ElementRule.h"
#include "design/Level.h"
#include "goals/GoalKinds.h"

#include <array>
#include <span>

namespace Quorb {
class Editor;
}

// The numbers of a level, for the fields of the editor. Each group reads its numbers from a level and writes
// them back. Other values of the level stay as they are.

// The number of moves, and the goals.
struct GoalsProperty {
    int moves = 1;
    std::vector<int> counts = std::vector<int>(goalKinds().size());  // by kind

    void FromLevel(const Level& level);
    void ToLevel(Level& level) const;
    void Reset();
    // How many pieces on the board count for the goal.
    [[nodiscard]] static int CalculateBlockerGoalCount(const Quorb::Editor& editor, const GoalKind& goal);
};

// How often each random tile comes at the start and later, and how many of it there may be at most. A level
// has a second set of these lists for players who have lost it, and a hard set for players who find it
// too easy.
struct ChanceCollection {
    static constexpr std::size_t kinds = static_cast<std::size_t>(EChanceType::CHANCE_MAX) - 1;
    static constexpr std::size_t listsOfSet = 3;
    struct Column {
        std::string_view name;
        Chances Level::*list, Level::*otherwise;  // `otherwise` is used when the level doesn't have `list`
    };
    [[nodiscard]] static std::span<const Column> columns();

    using Weights = std::array<int, kinds>;
    std::vector<Weights> numbers = std::vector<Weights>(columns().size());
    int replaysForChance2 = 0;

    // Changes a number that was typed. Lists of the other sets change, too, if they were equal to that of the
    // first set. A kind that is added to the first set or removed from it is added or removed in all sets.
    // Otherwise players who have lost would get colours that were removed, and none that are new.
    void type(std::size_t column, std::size_t kind, int number);
    void FromLevel(const Level& level);
    void ToLevel(Level& level) const;
    void Reset();
    // The number of tries after which a player gets the second set, if the level doesn't say it.
    [[nodiscard]] static int defaultSecondChanceCount(int levelNumber);
};

// How many tiles make each power-up, and how much it charges the chibi meter.
struct PowerUpsProp {
    static constexpr std::array kinds = {EPieceType::DIAMOND_5, EPieceType::DIAMOND_9,
        EPieceType::LINE_1_ROCKET_EITHER, EPieceType::LINE_3_ROCKET_EITHER};
    std::array<int, kinds.size()> pieces{}, fill{};

    void FromLevel(const Level& level);
    void ToLevel(Level& level) const;
};
