#include "board/support/Film.h"
#include "catalogue/CoverTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

TEST(Pop, TakesTheTouchingTilesOfOneColourAndFillsUpFromAbove) {
    Film film("R G B",  //
        "B G G",        //
        "R B R");
    film.tap(1, 1);
    EXPECT_EQ(film.picture(), picture("R O O",  //
                                  "B O B",      //
                                  "R B R"));
    EXPECT_EQ(film.moves(), 19);
}

TEST(Pop, ALoneTileStaysAndCostsNoMove) {
    Film film("R G", "G G");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("R G", "G G"));
    EXPECT_EQ(film.moves(), 20);
}

// A hole separates the tiles beside it, although their slots are neighbours.
TEST(Pop, AHoleSeparates) {
    Film film("R - R R",  //
        "B B G G");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("R - R R", "B B G G"));
    film.tap(2, 0);
    EXPECT_EQ(film.picture(), picture("R - O O", "B B G G"));
}

TEST(Pop, IceKeepsItsTileOutOfTheGroupAndGoesInItsPlace) {
    Film film("R R r",  //
        "B B G");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("O O R", "B B G"));
    film.tap(2, 0);
    EXPECT_EQ(film.picture(), picture("O O R", "B B G"));
}

TEST(Pop, ALargeGroupLeavesAPowerUpWhereItWasTapped) {
    struct Case {
        const char* row;
        char left;
    };
    for (const Case& c :
        {Case{"R R R R B B B B B", 'O'}, {"R R R R R B B B B", '@'}, {"R R R R R R R R R", '*'}}) {
        Film film(c.row);
        film.tap(2, 0);
        EXPECT_EQ(film.picture()[4], c.left) << c.row;
        EXPECT_EQ(film.picture()[0], 'O') << c.row;
    }
}

TEST(Pop, CountsForItsGoalOnceAlsoWhenItGathersIntoAPowerUp) {
    Film film({.goals = {{BALL_RED, 7}, {BALL_BLUE, 3}}}, "R R R R R B B", "G Y G Y G Y G");
    film.tap(0, 0);
    EXPECT_EQ(film.collected(0), 5);
    film.tap(5, 0);
    EXPECT_EQ(film.collected(1), 2);
}

TEST(Layers, OneOfEachRankAndTheTopOneLast) {
    Film film("R R", "G G");
    Slot& slot = film.at(0, 0);
    for (EPieceType type : {COBWEB, ICE, BUBBLE_1, CAGE}) film.board.addPiece(slot, type);
    std::vector<EPieceType> layers;
    for (const Piece* layer : slot.m_layer) layers.push_back(layer->m_type);
    EXPECT_EQ(layers, (std::vector{CAGE, COBWEB, BUBBLE_1}));
    EXPECT_TRUE(slot.m_layer[0]->hasBlockingOverLayer());
    EXPECT_FALSE(slot.m_layer[1]->hasBlockingOverLayer());  // bubbles shield nothing
    EXPECT_FLOAT_EQ(slot.m_layer[0]->getZOrder(3), 0.816f);
    EXPECT_FLOAT_EQ(slot.m_filledWith->getZOrder(3), 0.03f);
}
