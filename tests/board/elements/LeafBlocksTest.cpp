#include "board/support/Film.h"
#include "catalogue/BlockTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

namespace {

Film::Setting shell(EPieceType type, EPieceType goal) {
    return {.goals = {{goal, 99}}, .refill = {BALL_RED}, .marks = {{'S', {type}}, {',', {BALL_EMPTY}}}};
}

}  // namespace

// "S" is the upper left of four cells.
TEST(LeafBlock, LosesALeafForEveryTileThatPopsAgainstIt) {
    Film film(shell(MULTI_SLOT_STATIC_BLOCKER_9, MULTI_SLOT_STATIC_OBJECTIVE),  //
        "R S ,",                                                                //
        "R , ,",                                                                //
        "R G B");
    film.tap(0, 0);
    EXPECT_EQ(film.collected(), 2);
}

TEST(LeafBlock, ABombTakesALeafInEachOfItsCellsAndTheLastOneFreesAllFour) {
    Film film(shell(MULTI_SLOT_STATIC_BLOCKER_9, MULTI_SLOT_STATIC_OBJECTIVE), "@ S ,", "@ , ,", "G B G");
    film.tap(0, 1);  // both bombs go off
    EXPECT_EQ(film.collected(), 8);
    film.tap(0, 0);
    EXPECT_EQ(film.collected(), 9);
    for (int x : {1, 2})
        for (int y : {0, 1}) EXPECT_EQ(film.at(x, y).m_filledWith->m_type, BALL_RED);
}

TEST(LeafBlock, APaintedOneOpensForItsColourAlone) {
    Film film(shell(MULTI_SLOT_STATIC_BLOCKER_RED, MULTI_SLOT_STATIC_COLOR_OBJECTIVE), "B S , R", "B , , R");
    film.tap(0, 0);
    EXPECT_EQ(film.collected(), 0);
    film.tap(3, 0);
    EXPECT_EQ(film.collected(), 2);
}

TEST(Tank, GivesOneLeafToAPopOfAColourToAllPowerUpsOfATurnAndToEachBooster) {
    Film::Setting setting = shell(MULTI_TANK_STATIC_BLOCK, MULTI_TANK_STATIC_BLOCK_OBJECTIVE);
    setting.refill = {BALL_RED, BALL_BLUE, BALL_GREEN, BALL_YELLOW};
    Film film(setting, "@ S ,", "@ , ,", "P P P");
    film.tap(0, 0);
    EXPECT_EQ(film.collected(), 1);
    Piece& tank = *film.at(1, 0).m_filledWith;
    for (int cell = 0; cell < 4; ++cell) EXPECT_FALSE(tank.hit(nullptr, 7));
    EXPECT_EQ(film.collected(), 2);
    tank.hit(nullptr, 8);
    EXPECT_TRUE(tank.hit(nullptr, 9));
    EXPECT_EQ(film.collected(), 4);
}
