#include "board/support/Film.h"
#include "catalogue/FallingTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

namespace {

const std::map<char, Mark> tiles = {
    {'!', {CHARGED_TILE_RED}}, {'1', {BALL_CHANGEABLE_RED}}, {'K', {CLIMBING_COLOR_ANIMATED_BLOCKER_BLUE}}};

}  // namespace

TEST(ChargedTile, PopsItsGroupByItselfAndOnceIsAGroupOfTwo) {
    Film film({.goals = {{CHARGED_TILE_GOAL, 5}}, .marks = tiles}, "! R B", "G B G", "! G Y");
    film.run(2);
    // The charged tile at the lower left has no neighbour of its colour, so it waits.
    EXPECT_EQ(film.picture(), picture("O O B", "G B G", "R G Y"));
    EXPECT_EQ(film.collected(), 1);
    EXPECT_EQ(film.moves(), 20);
    film.tap(0, 2);
    EXPECT_EQ(film.moves(), 20);
}

TEST(ChargedTile, KeepsItsPlaceWhenPowerUpsAreLaidOnTheBoard) {
    Film film({.marks = tiles}, "! B G");
    EXPECT_FALSE(film.board.addReplaceBoosters(std::vector(3, DIAMOND_5)));
    EXPECT_TRUE(film.board.addReplaceBoosters(std::vector(2, DIAMOND_5)));
    EXPECT_EQ(film.picture(), "R @ @");
}

// The goal's marker counts for the same goal as a charged tile, but it mustn't go off like one.
TEST(ChargedTile, IsNotItsGoalsMarker) {
    Film film({.marks = {{'m', {CHARGED_TILE_GOAL}}}}, "m R", "R B");
    film.run(1);
    EXPECT_EQ(film.picture(), picture("m R", "R B"));
}

TEST(ChangeableTile, TakesAnotherFreeColourAfterEveryMove) {
    Film film({.refill = {BALL_RED, BALL_BLUE, BALL_GREEN}, .marks = tiles}, "1 P", "Y P", "O Y", "Y O",
        "P P", "Y O", "G G", "B B");
    film.board.blockType(BALL_BLUE, true);
    Piece& tile = *film.at(0, 0).m_filledWith;
    ASSERT_EQ(tile.getGoalType(), BALL_CHANGEABLE_RED);
    film.tap(0, 6);
    film.run(1);
    EXPECT_EQ(tile.m_type, BALL_GREEN);  // not red as before, nor blue, which is blocked
    EXPECT_EQ(tile.getGoalType(), BALL_CHANGEABLE_GREEN);
}

TEST(ChangeableTile, KeepsItsColourWhenThereIsNoOther) {
    Film film({.refill = {BALL_RED}, .marks = tiles}, "1 P", "Y P", "G G");
    film.tap(0, 2);
    film.run(1);
    EXPECT_EQ(film.at(0, 1).m_filledWith->m_type, BALL_RED);
}

TEST(ClimbingPiece, ClimbsOneCellAfterEveryMoveAndGoesWithAPopOfItsColour) {
    Film film({.goals = {{CLIMBING_COLOR_ANIMATED_BLOCKER_GOAL, 1}}, .marks = tiles}, "B Y Y", "B G P",
        "K P G", "G R R");
    film.tap(1, 3);
    film.run(0.5);
    EXPECT_EQ(film.picture().substr(0, 23), picture("B O O", "K Y Y", "B G P", "G P G"));
    film.tap(1, 1);
    film.run(0.5);
    EXPECT_EQ(film.collected(), 0);
    film.board.addPiece(film.at(1, 0), BALL_BLUE);
    film.board.addPiece(film.at(1, 1), BALL_BLUE);
    film.tap(1, 0);
    EXPECT_EQ(film.collected(), 1);
}
