#include "board/support/Film.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "catalogue/CreatureTypes.h"
#include "catalogue/FallingTypes.h"
#include "elements/BallPiece.h"

#include <gtest/gtest.h>

#include <algorithm>

using enum EPieceType;

namespace {

int count(Film& film, EPieceType type) {
    return static_cast<int>(std::ranges::count_if(film.board.grid().slots(),
        [type](const Slot* slot) { return slot->m_filledWith && slot->m_filledWith->m_type == type; }));
}

}  // namespace

TEST(Snail, SendsThreeTilesOfItsColourAtEachThirdTurnThatHitsIt) {
    Film film({.marks = {{'s', {SNAIL_BLUE}}}}, "R R s G G Y Y P");
    film.tap(0, 0);  // hits the snail once
    film.tap(0, 0);
    EXPECT_EQ(count(film, BALL_BLUE), 0);
    film.tap(0, 0);
    film.run(3);
    EXPECT_EQ(count(film, BALL_BLUE), 3);
    EXPECT_EQ(film.at(2, 0).m_filledWith->m_type, SNAIL_BLUE) << "it stays";
}

TEST(Snail, TwoThatSplitTogetherShareTheTiles) {
    Film film({.marks = {{'r', {SNAIL_RED}}, {'b', {SNAIL_BLUE}}}}, "r G b", "- G -", "G P Y", "P Y G");
    for (int i = 0; i < 3; ++i) film.tap(1, 0);
    film.run(3);
    EXPECT_EQ(count(film, BALL_RED), 3);
    EXPECT_EQ(count(film, BALL_BLUE), 3);
}

TEST(Stump, BreaksAtTheThirdHitAndFrogsJumpOut) {
    Film film({.goals = {{TREE_STUMP, 1}, {COIN, 9}}, .marks = {{'t', {TREE_STUMP}}}}, "R R t G B Y P");
    film.tap(0, 0);
    film.tap(0, 0);
    EXPECT_EQ(count(film, TREE_STUMP), 1);
    film.touch(0, 0);
    film.run(0.5);
    film.touch(0, 0);
    film.run(0.2);
    EXPECT_EQ(film.moves(), 17) << "taps wait for the frogs";
    film.settle();
    EXPECT_EQ(count(film, TREE_STUMP), 0);
    EXPECT_EQ(count(film, SWIPING_POWERUP_BLOCKER), 3);
    EXPECT_EQ(film.board.goals()[film.board.goals().GetGoalIdxIfExists(TREE_STUMP)].currentAmount.Value(), 1);
}

TEST(Drum, SendsThreeTilesWithNotesAtEachThirdHitAndStays) {
    Film film({.goals = {{MUSICAL_NOTE_GOAL, 9}}, .marks = {{'d', {DRUMS}}}}, "R R d G B Y P");
    for (int i = 0; i < 3; ++i) film.tap(0, 0);
    film.run(3);
    EXPECT_EQ(count(film, DRUMS), 1);
    const auto bearsNote = [](const Slot* slot) {
        return slot->m_filledWith && slot->m_filledWith->isBall() &&
               static_cast<const BallPiece*>(slot->m_filledWith)->ContainsMusicalNote;
    };
    EXPECT_EQ(std::ranges::count_if(film.board.grid().slots(), bearsNote), 3);
    film.tap(0, 0);
    EXPECT_GT(film.collected(), 0) << "notes count as their tiles go";
}

TEST(Watermelon, MakesTwoHalvesThatDropAndTakeOneHitEach) {
    Film film({.goals = {{WATERMELON_HALF, 2}}, .marks = {{'m', {WATERMELON}}}}, "R R m G", "B Y P G");
    film.tap(0, 0);
    film.run(3);
    EXPECT_EQ(count(film, WATERMELON), 0);
    EXPECT_EQ(count(film, WATERMELON_HALF), 2);
}

TEST(WaterJug, CracksThenFillsItsCellAndThoseBesideIt) {
    Film film({.goals = {{EXPENDING_BLOCKER, 1}}, .marks = {{'j', {WATER_SPAWNER_FULL}}}}, "G R B", "Y R P",
        "B j G");
    const auto toTake = [&film] { return film.board.goals()[0].count.Value(); };
    EXPECT_EQ(toTake(), 1);
    film.tap(1, 0);
    EXPECT_EQ(count(film, WATER_SPAWNER_HALF), 1);
    EXPECT_EQ(toTake(), 1);
    film.tap(1, 0);
    film.run(1);
    EXPECT_EQ(count(film, EXPENDING_BLOCKER), 4);
    EXPECT_EQ(toTake(), 4);
}
