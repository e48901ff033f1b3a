#include "board/support/Film.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/FallingTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

TEST(Dropper, LeavesForItsGoalWhereNothingIsBelow) {
    Film film({.goals = {{DROPPER, 2}}, .marks = {{'D', {DROPPER}}, {'d', {DROPPER, {CAGE}}}}}, "D G P Y",
        "R R Y d");
    film.tap(0, 1);
    EXPECT_EQ(film.picture(), picture("O O P Y", "O G Y d"));
    EXPECT_EQ(film.collected(), 1) << "a cage holds the other one";
    film.at(3, 1).removeLayersIf([](Piece&) { return true; });
    film.settle();
    EXPECT_EQ(film.collected(), 2);
    EXPECT_EQ(film.board.grid().getPieceAmountOnBoard(DROPPER), 0);
    film.run(2);
    EXPECT_EQ(film.level.wins, 1);
}

TEST(Dropper, ComesInTheTopRowAlone) {
    int come = 0;
    for (int seed = 1; seed <= 20; ++seed) {
        Film film({.goals = {{DROPPER, 9}}, .refill = {DROPPER, BALL_ORANGE, BALL_GREEN}, .seed = seed},
            "R B", "R G", "Y P");
        film.tap(0, 0);  // two cells to fill, one above the other
        EXPECT_NE(film.at(0, 1).m_filledWith->m_type, DROPPER) << seed;
        come += film.at(0, 0).m_filledWith->m_type == DROPPER;
    }
    EXPECT_GT(come, 0);
}

TEST(Dropper, OfFourCellsNeedsBothColumnsToEnd) {
    const Film::Setting setting{.goals = {{MULTI_SLOT_DROPPER, 1}}, .marks = {{'M', {MULTI_SLOT_DROPPER}}}};
    Film film(setting, "B . . G", "P M . Y", "G R R B", "Y - P G");
    film.tap(1, 2);
    EXPECT_EQ(film.collected(), 0) << "its right half stands on a tile";
    Film other(setting, "B . . G", "P M . Y", "G R R B");
    other.tap(1, 2);
    EXPECT_EQ(other.collected(), 1);
}

TEST(ClimbingPiece, GoesUpOneCellAtEachTurnEnd) {
    Film film({.goals = {{CLIMBING_BLOCKER, 1}}, .marks = {{'k', {CLIMBING_BLOCKER}}}}, "B G G", "Y P R",
        "k R B", "P B Y");
    film.tap(1, 0);
    EXPECT_EQ(film.picture(), picture("B O O", "k P R", "Y R B", "P B Y"));
    film.tap(1, 0);
    film.tap(1, 0);
    EXPECT_EQ(film.picture(), picture("k O O", "B P R", "Y R B", "P B Y")) << "there is nothing above";
}

TEST(Dropper, OfFourCellsMayLieBelowAPortalThatLeadsBackToIt) {
    Film film({.goals = {{MULTI_SLOT_DROPPER, 1}},
                  .marks = {{'M', {MULTI_SLOT_DROPPER}}},
                  .change = [](Level& level) { (*level.slots)[1][0]->portal = 0 + 3 * 2; }},
        ". .", "M .", "R R", "G B");
    film.tap(0, 2);
    EXPECT_EQ(film.moves(), 19);
}
