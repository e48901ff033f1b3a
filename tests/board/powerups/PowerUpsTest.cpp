#include "board/support/Film.h"
#include "catalogue/CoverTypes.h"
#include "powerups/PowerUpPatterns.h"

#include <gtest/gtest.h>

using enum EPieceType;

TEST(PowerUps, HitTheCellsOfTheirPattern) {
    Film bomb("B G B G B", "G B G B G", "B G @ G B", "G B G B G", "B G B G B");
    bomb.tap(2, 2);
    EXPECT_EQ(bomb.picture(), picture("O O O O O", "O O O O O", "O O O O O", "B O O O B", "B O O O B"));

    Film rocket("B G B G", "= B G B", "B G B G");
    rocket.tap(0, 1);
    EXPECT_EQ(rocket.picture(), picture("O O O O", "B G B G", "B G B G"));
}

TEST(PowerUps, GoOffInAChain) {
    Film film("B G B G B", "= B | B G", "B G B G B");
    film.tap(0, 1);
    EXPECT_EQ(film.picture(), picture("O O O O O", "B G O G B", "B G O G B"));
    EXPECT_EQ(film.moves(), 19);
}

TEST(PowerUps, IceSavesTheTileBelowIt) {
    Film film("= r b");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O R B");
}

// A new rocket keeps its form for the move that made it.
TEST(Rockets, TurnAfterEveryMoveButNotUnderIce) {
    Film film({.marks = {{'l', {LINE_1_ROCKET_HORZ, {ICE}}}}}, "= l Y R R G B B", "G Y P B P G G P");
    film.tap(3, 0);
    EXPECT_EQ(film.picture().substr(0, 3), "| l");
    film.at(7, 1).removeFilled();
    film.at(7, 1).placePowerUp(LINE_1_ROCKET_HORZ);
    film.tap(6, 0);
    EXPECT_EQ(film.picture().substr(0, 3), "= l");
    EXPECT_EQ(film.at(7, 1).m_filledWith->m_type, LINE_1_ROCKET_HORZ);
    film.tap(5, 1);
    EXPECT_EQ(film.at(7, 1).m_filledWith->m_type, LINE_1_ROCKET_VERT);
}

TEST(PowerUps, TheLargestRuleThatAGroupReachesHolds) {
    Film film(
        {.rules = {{DIAMOND_9, 9}, {DIAMOND_5, 5}, {LINE_1_ROCKET_EITHER, 5}, {SUPER_COLOR_ROCKET_0_0, 12}}},
        "R G");
    const PowerUps& powerUps = film.board.powerUps();
    EXPECT_EQ(powerUps.getMaxPowerUpByPieces(4), UNKNOWN);
    EXPECT_EQ(powerUps.getMaxPowerUpByPieces(8), DIAMOND_5);
    EXPECT_EQ(powerUps.getMaxPowerUpByPieces(30), DIAMOND_9) << "a colour rocket isn't earned";
}

TEST(PowerUpPatterns, CountTheirCells) {
    const auto cells = [](auto make, auto... size) {
        PowUpPatterns::Pattern pattern;
        make(pattern, size...);
        return pattern.size();
    };
    EXPECT_EQ(cells(PowUpPatterns::initDiamondCross, 5), 21);
    EXPECT_EQ(cells(PowUpPatterns::initDiamondMask, 11), 61);
    EXPECT_EQ(cells(PowUpPatterns::initDiamondCutOffMask, 5), 9);
    EXPECT_EQ(cells(PowUpPatterns::initSquareMask, 4), 16);
    EXPECT_EQ(cells(PowUpPatterns::initHorLineMask, 9, 3), 3 * 17);
    EXPECT_EQ(cells(PowUpPatterns::initCrossLineMask, 9, 7, 1), 17 + 13);
}
