#include "board/support/Film.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

TEST(Chest, CanBeTakenOnlyWhileItIsOpen) {
    Film film({.goals = {{LOCK_UNLOCK_BLOCK_GOAL, 2}}, .marks = {{'c', {LOCK_UNLOCK_BLOCK}}}}, "R R c");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O O c");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O O O");
    EXPECT_EQ(film.collected(), 1);
}

TEST(Eggs, HatchTogetherWhenAllHaveCracked) {
    Film film({.goals = {{GROUP_STATIC_GOAL, 3}},
                  .marks = {{'e', {GROUP_STATIC_BLOCKER_1}}, {'E', {GROUP_STATIC_BLOCKER_2}}}},
        "R R e e B B");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O O E e B B");
    EXPECT_EQ(film.collected(), 1);
    film.tap(4, 0);
    film.run(2);
    EXPECT_EQ(film.picture(), "O O O O O O");
    EXPECT_EQ(film.collected(), 2);
}

TEST(Water, SwallowsATileAfterEachMoveThatTookNone) {
    Film film({.goals = {{EXPENDING_BLOCKER, 1}}, .marks = {{'w', {EXPENDING_BLOCKER}}}}, "R R - w G G B");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O O - w w G B");
    EXPECT_EQ(film.board.goals()[0].count.Value(), 2) << "its goal grows with it";
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O O - w w w B");
    film.board.replacePieceOnBoard(film.at(6, 0), *Piece::createInstance(film.board, LINE_1_ROCKET_HORZ));
    film.tap(6, 0);
    film.run(2);
    EXPECT_EQ(film.collected(), 3);
    EXPECT_EQ(film.level.wins, 1);
}

TEST(Water, ThatIsHitSpreadsAgainAfterTheNextMove) {
    Film film({.goals = {{EXPENDING_BLOCKER, 1}}, .marks = {{'w', {EXPENDING_BLOCKER}}}}, "R R - B w w G G");
    film.tap(6, 0);
    EXPECT_EQ(film.picture(), "R R - B w O O O");
    film.tap(0, 0);
    EXPECT_EQ(film.board.grid().getPieceAmountOnBoard(EXPENDING_BLOCKER), 2);
}

TEST(Coral, LaysABubbleOnSomeTileAtEachHit) {
    Film film({.marks = {{'c', {BUBBLE_CREATOR}}}}, "R R c G B Y");
    const auto bubbles = [&film] {
        return std::ranges::count_if(
            film.board.grid().slots(), [](const Slot* slot) { return slot->ContainsLayer(BUBBLE_1); });
    };
    film.tap(0, 0);
    EXPECT_EQ(bubbles(), 1);
}

TEST(Coral, LaysNoneOnABlockThatMakesBubblesItself) {
    Film film({.marks = {{'c', {BUBBLE_CREATOR}}, {'S', {BUBBLE_SPAWNER}}, {'_', {UNKNOWN}}}},
        "R R c S _",  //
        "- - - _ _");
    film.tap(0, 0);
    for (const Slot* slot : film.board.grid().slots()) EXPECT_TRUE(slot->IsLayerEmpty());
}

TEST(Creator, GivesOneThingForEachHitAndSomeGoWithTheirGoal) {
    for (const bool stays : {true, false}) {
        Film film({.goals = {{stays ? OBJECTIVE : REMOVABLE_OBJECTIVE, 2}, {COIN, 9}},
                      .refill = {BALL_RED},
                      .marks = {{'c', {stays ? OBJECTIVE_CREATOR : REMOVABLE_OBJECTIVE_CREATOR}}}},
            "R R c R");
        film.tap(0, 0);
        EXPECT_EQ(
            film.board.goals()[film.board.goals().GetGoalIdxIfExists(stays ? OBJECTIVE : REMOVABLE_OBJECTIVE)]
                .currentAmount.Value(),
            1);
        film.tap(0, 0);
        EXPECT_EQ(film.picture(), stays ? "R R c R" : "R R R R");
    }
}
