#include "board/support/Film.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

// In these pictures `_` is a further cell of the piece beside or below it.
namespace {

int layersOf(Film& film, EPieceType type) {
    return static_cast<int>(std::ranges::count_if(
        film.board.grid().slots(), [type](const Slot* slot) { return slot->ContainsLayer(type); }));
}

int piecesOf(Film& film, EPieceType type) { return film.board.grid().getPieceAmountOnBoard(type); }

}  // namespace

TEST(JellyfishTank, IsFullAfterEightTilesOfItsColour) {
    Film film({.goals = {{COLOR_8HIT_JELLY, 9}},
                  .refill = {BALL_RED},
                  .marks = {{'T', {COLOR_8HIT_BLOCKER}}, {'_', {UNKNOWN}}}},
        "T _ R R",  //
        "_ _ R R");
    for (int tap = 0; tap < 4; ++tap) {  // each tap pops two tiles that touch the block
        EXPECT_EQ(film.collected(), 0);
        film.tap(2, 0);
    }
    film.run(2);
    EXPECT_EQ(film.collected(), 8);
    EXPECT_EQ(film.picture(), picture("R R R R", "R R R R"));
}

TEST(IceSpawner, FreezesOneMoreCellBesideItAfterEachMove) {
    Film film({.marks = {{'I', {ICE_SPAWNER}}, {'_', {UNKNOWN}}}},
        "G B Y P - R",  //
        "P _ _ Y - R",  //
        "B I _ P - G",  //
        "Y G B G - B");
    film.tap(5, 0);
    EXPECT_EQ(layersOf(film, ICE), 1);
    for (int tap = 0; tap < 7; ++tap) film.tap(5, 0);
    EXPECT_EQ(layersOf(film, ICE), 8) << "all around it";
    film.tap(5, 0);
    EXPECT_EQ(layersOf(film, ICE), 7);
    EXPECT_EQ(layersOf(film, ICE_2_HIT), 1);
}

TEST(IceSpawner, FallsWhenBothColumnsBelowItAreFree) {
    const std::map<char, Mark> marks = {{'I', {ICE_SPAWNER}}, {'_', {UNKNOWN}}};
    Film both({.marks = marks},
        "P _ _ Y",  //
        "B I _ P",  //
        "Y R R G");
    both.tap(1, 2);
    EXPECT_EQ(both.at(1, 2).m_filledWith->m_type, ICE_SPAWNER);
    EXPECT_TRUE(both.at(2, 1).m_filledWith->isPartOfWider());
    EXPECT_TRUE(both.at(1, 0).m_filledWith->isBall());
    EXPECT_TRUE(both.at(2, 0).m_filledWith->isBall());
    Film one({.marks = marks},
        "P _ _ Y",  //
        "B I _ P",  //
        "R R G G");
    one.tap(0, 2);
    EXPECT_EQ(one.at(1, 1).m_filledWith->m_type, ICE_SPAWNER);
    EXPECT_FALSE(one.at(1, 2).m_filledWith);
}

TEST(Parcel, BurstsIntoTwoSmallOnesAfterThreeHits) {
    Film film({.marks = {{'D', {DOUBLE_PACKAGE_1}}, {'_', {UNKNOWN}}}},
        "R R D R",  //
        "G B _ Y");
    film.tap(0, 0);
    EXPECT_EQ(piecesOf(film, DOUBLE_PACKAGE_2), 1);
    film.tap(0, 0);
    film.touch(0, 0);
    while (piecesOf(film, DOUBLE_PACKAGE_3) > 0) film.step();
    EXPECT_EQ(piecesOf(film, SINGLE_PACKAGE_1), 2);
    const int moves = film.moves();
    film.touch(0, 0);
    EXPECT_EQ(film.moves(), moves) << "they still fly";
    film.settle();
    EXPECT_EQ(piecesOf(film, SINGLE_PACKAGE_1), 2);
    EXPECT_EQ(film.board.countOf(EChanceType::CHANCE_BALL_ORANGE) +
                  film.board.countOf(EChanceType::CHANCE_BALL_RED) +
                  film.board.countOf(EChanceType::CHANCE_BALL_GREEN) +
                  film.board.countOf(EChanceType::CHANCE_BALL_BLUE) +
                  film.board.countOf(EChanceType::CHANCE_BALL_YELLOW),
        6);
}

TEST(BubbleSpawner, TakesOneHitInAMoveAndLeavesBubblesAllAround) {
    Film film({.refill = {BALL_RED}, .marks = {{'S', {BUBBLE_SPAWNER}}, {'_', {UNKNOWN}}}},
        "R S _ G",  //
        "R _ _ Y",  //
        "B P G P");
    for (int tap = 0; tap < 4; ++tap) {
        EXPECT_EQ(piecesOf(film, BUBBLE_SPAWNER), 1) << "hit " << tap;
        film.tap(0, 0);
    }
    EXPECT_EQ(piecesOf(film, BUBBLE_SPAWNER), 0);
    EXPECT_EQ(layersOf(film, BUBBLE_1), 12);
}

TEST(MovesSpawner, SendsThreePiecesThatGiveMovesAtEveryThirdHit) {
    Film film({.refill = {BALL_RED}, .marks = {{'S', {EXTRA_MOVES_SPAWNER}}, {'_', {UNKNOWN}}}},
        "R S _ G B Y",  //
        "R _ _ Y P G",  //
        "B P G P B P");
    film.tap(0, 0);  // pops two tiles that touch the block
    EXPECT_EQ(piecesOf(film, TURNS_GIVING_BLOCK_5), 0);
    film.tap(0, 0);
    film.run(2);
    for (EPieceType type : {TURNS_GIVING_BLOCK_1, TURNS_GIVING_BLOCK_3, TURNS_GIVING_BLOCK_5})
        EXPECT_EQ(piecesOf(film, type), 1);
}
