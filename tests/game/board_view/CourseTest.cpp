#include "LevelStage.h"

#include "OwnFolders.h"
#include "design/LevelPicture.h"
#include "render/Gl.h"
#include "run/GreedyPlayer.h"
#include "run/LevelRunner.h"
#include "text/Text.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

// The levels of the game, and those of the tests: one for each family of elements.
std::vector<std::string> levelFiles() {
    const Path content = contentFolder(), ownLevels = content.parent_path() / "tests/levels";
    std::vector<std::string> files;
    for (const std::string& name : splitLines(readTextFile(content / "levels/LevelsDescriptor.txt").value()))
        files.push_back(content / "levels" / (name + ".level"));
    for (const auto& file : std::filesystem::directory_iterator(ownLevels)) files.push_back(file.path());
    std::ranges::sort(files.begin() + 20, files.end());
    return files;
}

Level levelOf(const std::string& file) { return readLevelPicture(readTextFile(file).value(), file); }

// All values that decide how a level goes on.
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

// Drawing must never change the course of a level: the rules are tested and the levels measured without
// a screen.
TEST_P(Course, IsTheSameWithAndWithoutAScreen) {
    const Level level = levelOf(GetParam());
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

// Taps twice a second at random places, mostly while something still moves.
TEST_P(Course, IsTheSameForSomebodyInAHurry) {
    const Level level = levelOf(GetParam());
    constexpr int seed = 3, number = 10;
    LevelRunner unseen(level, seed, number);
    LevelStage seen(level, {.seed = seed, .number = number, .screen = {320, 180}});
    unloadGl();
    SeededRandom random(seed);
    const Grid& grid = unseen.board().grid();
    for (int tap = 0; tap < 40; ++tap) {
        for (int frame = 0; frame < 30; ++frame) {
            unseen.frame();
            seen.engine.frame(Driver::frame);
        }
        ASSERT_EQ(stateOf(seen.board()), stateOf(unseen.board())) << "before tap " << tap;
        const Vec2 cell = {
            static_cast<float>(random.next(grid.width())), static_cast<float>(random.next(grid.height()))};
        unseen.board().click(cell);
        seen.board().click(cell);
    }
}

INSTANTIATE_TEST_SUITE_P(Levels, Course, testing::ValuesIn(levelFiles()),
    [](const auto& level) { return replaceEach(Path(level.param).stem().string(), "-", "_"); });
