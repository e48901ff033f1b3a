#include "catalogue/AllPieceTypes.h"
#include "pieces/PieceFactory.h"
#include "run/GreedyPlayer.h"
#include "run/LevelRunner.h"

#include <gtest/gtest.h>

using enum EPieceType;

namespace {

// A level that no designer would draw, but whose file could be read.
Level randomLevel(SeededRandom& random) {
    const auto oneIn = [&random](int times) { return random.next(times) == 0; };
    const auto anyPiece = [&random] {
        EPieceType type = UNKNOWN;
        while (!pieceFactory().find(type)) type = static_cast<EPieceType>(random.next(pieceTypeCount));
        return type;
    };
    Level level = Level::New({{LINE_1_ROCKET_EITHER, 3, 30}, {DIAMOND_5, 4, 40},
        {LINE_3_ROCKET_EITHER, 5, 50}, {DIAMOND_9, 6, 60}});
    const auto width = static_cast<std::size_t>(1 + random.next(9)),
               height = static_cast<std::size_t>(1 + random.next(9));
    const int cells = static_cast<int>(width * height);
    level.slots = CellGrid(width, std::vector<std::optional<Cell>>(height));
    for (auto& column : *level.slots)
        for (std::optional<Cell>& drawn : column) {
            if (oneIn(8)) continue;
            Cell& cell = drawn.emplace();
            if (oneIn(6)) cell.type = anyPiece();
            if (oneIn(8)) cell.layers = {anyPiece(), anyPiece()};
            if (oneIn(20)) cell.portal = random.next(cells + 2) - 1;
            if (oneIn(10)) cell.conveyorBelt = random.next(cells + 2) - 1;
            if (oneIn(3))
                cell.tail = {{static_cast<float>(random.next(4)), static_cast<float>(random.next(4))}};
        }
    if (oneIn(3)) level.blankets = {static_cast<std::uint32_t>(random.next())};
    for (Chances* chances : {&level.initChance, &level.emitChance}) *chances = {0, 1, 1, 1};
    level.turnsMax = 30;
    level.goals = {{BALL_RED, 1 + random.next(60)}, {anyPiece(), random.next(3)}};
    return level;
}

}  // namespace

// Whatever lies on the board and whenever a tap comes, the board comes to rest again.
TEST(RandomPlay, NothingHangsOrBreaks) {
    SeededRandom random(2);
    const auto oneInFour = [&random] { return random.next(4) == 0; };
    for (int number = 1; number <= 300; ++number) {
        const Level level = randomLevel(random);
        LevelRunner runner(level, number, 20);
        GreedyPlayer player(runner.board());
        const Grid& grid = runner.board().grid();
        for (int tap = 0; tap < 30 && runner.result() == LevelRunner::Result::playing; ++tap) {
            const bool hurries = oneInFour();
            for (int frame = 0; hurries && frame < 3; ++frame) runner.frame();  // 50 ms
            if (!hurries && !runner.settle() && runner.result() == LevelRunner::Result::playing) {
                ADD_FAILURE() << "level " << number << " never rests after tap " << tap << ": "
                              << level.ToJson();
                break;
            }
            // Two of three taps are a good player's. The others hit any cell.
            const Slot* slot = random.next(3) > 0 ? player.choose() : nullptr;
            runner.tap(
                slot ? slot->x() : random.next(grid.width()), slot ? slot->y() : random.next(grid.height()));
        }
    }
}
