#include "board/support/Film.h"
#include "support/Allocations.h"

#include <gtest/gtest.h>

TEST(Rest, NeedsNoMemory) {
    Film film("R R B", "G Y G", "P B P");
    film.run(6);  // the hint has been shown
    const std::size_t before = allocationCount();
    film.run(6);
    EXPECT_EQ(allocationCount(), before);
}

// A lost level is closed from inside the step that lost it.
TEST(Rest, ALevelMayBeTornDownInsideTheBoardsStep) {
    struct Closing : FilmLevel {
        Quorb::Board* board = nullptr;
        void OnOutOfMoveTime() override { board->onDestroy(); }
    } level;
    Clock clock(Clock::Drive::byHand);
    Tweens tweens;
    HeadlessView view(level, tweens, clock);
    Quorb::Board board({.draw = view, .levelManager = level, .tweens = tweens});
    level.board = &board;
    view.show(board);
    Level file = Level::New({});
    file.goals = {{EPieceType::COIN, 1}};
    file.turnsMax = 0;
    board.initFromJson(file, 1);
    for (int frame = 0; frame < 60; ++frame) {
        clock.nextFrame(1.0 / 60);
        tweens.update(1.0 / 60);
        view.frame(1.0f / 60);
    }
    EXPECT_TRUE(board.isDestroying());
    EXPECT_EQ(tweens.count(), 0);
}
