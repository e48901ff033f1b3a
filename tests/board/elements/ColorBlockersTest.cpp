#include "board/support/Film.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/FallingTypes.h"

#include <gtest/gtest.h>

#include <set>

using enum EPieceType;

TEST(ColorBlocking, NoTileOfItsColourCanBeTappedWhileItStands) {
    Film film({.marks = {{'#', {COLOR_BLOCKING_BLOCKER_BLUE}}, {'+', {COLOR_BLOCKING_BLOCKER_BLUE_2}}}},
        "B B R R #");
    film.tap(0, 0);
    film.tap(2, 0);
    EXPECT_EQ(film.picture(), "B B O O +");
    film.tap(0, 0);
    EXPECT_EQ(film.moves(), 19);
    film.tap(2, 0);
    EXPECT_EQ(film.picture(), "B B O O O");
    film.tap(0, 0);
    EXPECT_EQ(film.moves(), 17);
}

TEST(ColorReceiving, TakesTheColourThatPopsBesideItAndThenWaitsForIt) {
    Film film({.refill = {BALL_GREEN},
                  .marks = {{'n', {COLOR_RECIEVING_NEUTRAL}}, {'g', {COLOR_RECIEVED_GREEN}},
                      {'r', {COLOR_RECIEVED_RED}}}},
        "R R n G G");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "G G r G G");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "G G r G G");
    film.tap(3, 0);
    EXPECT_EQ(film.picture(), "G G r G G");
}

// The blocker's open side changes after each move, so the same pop reaches it once in four moves.
TEST(SideBlocker, IsReachedFromItsOpenSideOnly) {
    std::set<int> moves;
    for (int seed = 1; seed <= 40; ++seed) {
        Film film({.refill = {BALL_RED}, .marks = {{'X', {CHANGING_SIDE_HIT_BLOCKER}}}, .seed = seed},
            "R R R", "G X Y", "B P B");
        while (film.board.grid().getPieceAmountOnBoard(CHANGING_SIDE_HIT_BLOCKER) > 0 && film.moves() > 10)
            film.tap(0, 0);
        moves.insert(20 - film.moves());
    }
    EXPECT_EQ(moves, (std::set{1, 2, 3, 4}));
}

TEST(SideBlocker, DoesntTurnUnderIce) {
    for (int seed = 1; seed <= 8; ++seed) {
        const auto popsUntilItGoes = [seed](int movesUnderIce) {
            Film film(
                {.refill = {BALL_RED}, .marks = {{'x', {CHANGING_SIDE_HIT_BLOCKER, {ICE}}}}, .seed = seed},
                "R R R - R R", "G x Y - - -", "B P B - - -");
            for (int move = 0; move < movesUnderIce; ++move) film.tap(4, 0);
            film.at(1, 1).hitLayer();
            int pops = 0;
            while (film.board.grid().getPieceAmountOnBoard(CHANGING_SIDE_HIT_BLOCKER) > 0 && ++pops < 9)
                film.tap(0, 0);
            return pops;
        };
        EXPECT_EQ(popsUntilItGoes(1), popsUntilItGoes(0)) << seed;
    }
}

TEST(Turtle, GoesBackIntoItsShellUnlessTheNextMoveTakesIt) {
    const std::map<char, Mark> marks = {{'t', {CONSECUTIVE_BLOCKER_1}}, {'T', {CONSECUTIVE_BLOCKER_2}}};
    Film waits({.marks = marks}, "R R t - B B");
    waits.tap(0, 0);
    EXPECT_EQ(waits.picture(), "O O T - B B");
    waits.tap(4, 0);
    EXPECT_EQ(waits.picture(), "O O t - O O");
    Film hurries({.marks = marks}, "R R t - B B");
    hurries.tap(0, 0);
    hurries.tap(0, 0);
    EXPECT_EQ(hurries.picture(), "O O O - B B");
}

// All chameleons have the same colour, and another one after each move.
TEST(Chameleon, ChangesItsColourAfterEachMove) {
    Film film({.refill = {BALL_RED, BALL_BLUE, BALL_GREEN}, .marks = {{'c', {COLOR_CHANGING_BLOCKER_RED}}}},
        "O O - c - c");
    const auto colorAt = [&film](int x) {
        EPieceType color = BALL_RED;
        while (!film.at(x, 0).m_filledWith->answersTo(color)) color = color + 1;
        return color;
    };
    EPieceType last = colorAt(3);
    film.at(0, 0).m_filledWith->click();
    for (int move = 0; move < 5; ++move) {
        film.board.turns().changeTurn();
        film.board.eachFamily([](ElementFamily& family) { family.onMoveUsed(); });
        film.run(1);
        EXPECT_NE(colorAt(3), last);
        EXPECT_EQ(colorAt(3), colorAt(5));
        last = colorAt(3);
    }
}
