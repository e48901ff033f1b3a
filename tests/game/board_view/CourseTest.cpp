#include "LevelStage.h"

#include "level/LevelPicture.h"
#include "render/Gl.h"
#include "run/GreedyPlayer.h"
#include "run/LevelRunner.h"
#include "text/Text.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

const Path folder = Path(CONTENT_FOLDER) / "levels";

std::vector<std::string> levelNames() {
    return splitLines(readTextFile(folder / "LevelsDescriptor.txt").value());
}

// All that decides how a level goes on.
std::string stateOf(Quorb::Board& board) {
    std::string text = fmt::format("moves {}\n", board.turns().GetTurnsLeft());
    for (const Quorb::Goal& goal : board.goals())
        text += fmt::format(
            "{}: {} of {}\n", enumName(goal.type), goal.currentAmount.Value(), goal.count.Value());
    for (const Slot* slot : board.grid().slots()) {
        text += slot->m_coord.ToString();
        if (slot->m_filledWith) text += fmt::format(" {}", enumName(slot->m_filledWith->m_type));
        for (const Piece* layer : slot->layersTopDown())
            text += fmt::format(" + {}", enumName(layer->m_type));
        text += "\n";
    }
    SeededRandom next = board.random();  // a copy, which leaves the board's own where it is
    return text + std::to_string(next.next());
}

}  // namespace

class Course : public testing::TestWithParam<std::string> {};

// What is seen never changes what happens: the rules are tested and the levels measured without a screen.
TEST_P(Course, IsTheSameWithAndWithoutAScreen) {
    const Level level = readLevelPicture(readTextFile(folder / (GetParam() + ".level")).value(), GetParam());
    constexpr int seed = 7, number = 10;
    LevelRunner unseen(level, seed, number);
    LevelStage seen(level, {.seed = seed, .number = number, .screen = {320, 180}});
    unloadGl();
    GreedyPlayer player(unseen.board());
    for (int move = 0; move < 12; ++move) {
        const bool goesOn = unseen.settle();
        ASSERT_EQ(seen.settle(), goesOn) << "after move " << move;
        ASSERT_EQ(stateOf(seen.board()), stateOf(unseen.board())) << "after move " << move;
        const Slot* const slot = goesOn ? player.choose() : nullptr;
        if (!slot) break;
        unseen.tap(slot->x(), slot->y());
        seen.tap(slot->x(), slot->y());
    }
}

INSTANTIATE_TEST_SUITE_P(AuthoredLevels, Course, testing::ValuesIn(levelNames()),
    [](const auto& level) { return replaceEach(level.param, "-", "_"); });
