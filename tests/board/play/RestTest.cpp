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
    };
    PlayedBoard<HeadlessView, Closing> played;
    played.level.board = &played.board;
    Level file = Level::New({});
    file.goals = {{EPieceType::COIN, 1}};
    file.turnsMax = 0;
    played.begin(file, 1);
    for (int frame = 0; frame < 60; ++frame) played.step();
    EXPECT_TRUE(played.board.isDestroying());
    EXPECT_EQ(played.tweens.count(), 0);
}
