#include "board/support/Film.h"

#include "catalogue/BlockTypes.h"
#include "catalogue/CreatureTypes.h"
#include "elements/ElementFamily.h"

#include <gtest/gtest.h>

using enum EPieceType;

TEST(Bottle, OpensTheFirstCrystalOfItsColour) {
    Film film({.goals = {{CRYSTAL_GOAL, 2}, {COIN, 9}},
                  .marks = {{'b', {BOTTLE_RED}}, {'c', {BALL_GREEN, {CRYSTAL_RED}}},
                      {'d', {BALL_GREEN, {CRYSTAL_BLUE}}}},
                  .change =
                      [](Level& level) {
                          (*level.slots)[4][0]->index = 2;
                          (*level.slots)[5][0]->index = 1;
                      }},
        "b B B R c c d R R b b");
    film.tap(1, 0);
    EXPECT_EQ(film.picture(), "b O O R c c d R R b b") << "it waits for its own colour";
    film.tap(7, 0);
    EXPECT_EQ(film.picture(), "b O O R c G d O O O b");
    film.board.replacePieceOnBoard(film.at(8, 0), *Piece::createInstance(film.board, LINE_1_ROCKET_HORZ));
    film.tap(8, 0);
    EXPECT_EQ(film.picture(), "O O O O G O d O O O O")
        << "two bottles for the last red one, and nothing else opens it";
    EXPECT_EQ(
        film.board.goals()[film.board.goals().GetGoalIdxIfExists(CRYSTAL_GOAL)].currentAmount.Value(), 2);
}

TEST(JewelWheel, HitsTheWholeBoardWithItsLastJewel) {
    Film film({.goals = {{JEMS_WHEEL_BLOCKER_GOAL, 1}, {COIN, 9}},
                  .marks = {{'W', {JEMS_WHEEL_BLOCKER}}, {'#', {STATIC_BLOCK_1}}}},
        "R W . G #", "R . . B G");
    const std::string whole = film.picture();
    for (int turn = 1; turn < 4; ++turn) film.tap(0, 0);
    EXPECT_EQ(film.at(4, 0).m_filledWith->m_type, STATIC_BLOCK_1);
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("O O O O O", "O O O O O"));
    EXPECT_EQ(film.moves(), 16) << "the blast is no move";
}

TEST(HulaDoll, CanBeCollectedOnlyWhileItDances) {
    Film film({.goals = {{HULA_DOLL, 1}}, .marks = {{'d', {HULA_DOLL}}}}, "d R R - G G");
    film.tap(4, 0);
    film.tap(4, 0);
    film.tap(1, 0);
    EXPECT_EQ(film.picture(), "d O O - O O") << "it rests in one turn of three";
    film.tap(1, 0);
    EXPECT_EQ(film.collected(), 1);
}

TEST(HulaDoll, GoesOnWhenABlanketLeavesItAndNotWhenOneLeavesOthers) {
    Film film({.marks = {{'d', {HULA_DOLL}}}}, "d R - G G");
    const auto uncover = [&film](int x) {
        Slot* slot = &film.at(x, 0);
        film.board.eachFamily([&](ElementFamily& family) { family.onUncovered({&slot, 1}); });
        return film.at(0, 0).m_filledWith->hasPick();
    };
    for (int time = 0; time < 3; ++time) EXPECT_TRUE(uncover(1));
    EXPECT_TRUE(uncover(0));
    EXPECT_FALSE(uncover(0)) << "its two turns are over";
}

TEST(HulaDoll, TwoOfManyDance) {
    Film film({.marks = {{'d', {HULA_DOLL}}}}, "d d d d d - R R");
    const auto dancers = [&film] {
        std::string who;
        for (int x = 0; x < 5; ++x) who += film.at(x, 0).m_filledWith->hasPick() ? 'x' : '.';
        return who;
    };
    for (int change = 0; change < 10; ++change) {
        const std::string before = dancers();
        EXPECT_EQ(std::ranges::count(before, 'x'), 2);
        film.tap(6, 0);
        EXPECT_EQ(dancers(), before);
        film.tap(6, 0);
        EXPECT_NE(dancers(), before);
    }
}

TEST(HulaDoll, LeavesItsDanceToTheOtherAtOnce) {
    Film film({.marks = {{'d', {HULA_DOLL}}}}, "R d R - R d R - R R", "R - R - R - R - G G");
    const int dancer = film.at(1, 0).m_filledWith->hasPick() ? 1 : 5;
    const Slot& other = film.at(6 - dancer, 0);
    film.tap(dancer - 1, 0);
    ASSERT_NE(film.at(dancer, 0).m_filledWith->m_type, HULA_DOLL);
    EXPECT_TRUE(other.m_filledWith->hasPick());
    film.tap(8, 0);
    EXPECT_TRUE(other.m_filledWith->hasPick());
}

TEST(Fence, GoesAsAWholeWhenEachPartIsOpen) {
    Film film({.goals = {{STATE_GROUP_BLOCKER_GOAL, 4}, {COIN, 9}},
                  .marks = {{'<', {STATE_GROUP_BLOCKER_OFF_HORIZONTAL_START}},
                      {'=', {STATE_GROUP_BLOCKER_OFF_HORIZONTAL_MIDDLE}},
                      {'>', {STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END}},
                      {'(', {STATE_GROUP_BLOCKER_ON_HORIZONTAL_START}},
                      {'_', {STATE_GROUP_BLOCKER_ON_HORIZONTAL_MIDDLE}}}},
        "R R B B", "< = = >");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("O O B B", "( _ = >"));
    film.tap(2, 0);
    EXPECT_EQ(film.picture(), picture("O O O O", "O O O O"));
    EXPECT_EQ(film.board.goals()[film.board.goals().GetGoalIdxIfExists(STATE_GROUP_BLOCKER_GOAL)]
                  .currentAmount.Value(),
        4);
}

TEST(Fence, OneThatCrossesAnotherTakesTheirCommonPartAndLetsTheOtherGo) {
    Film film({.goals = {{STATE_GROUP_BLOCKER_GOAL, 9}, {COIN, 9}},
                  .marks = {{'(', {STATE_GROUP_BLOCKER_ON_HORIZONTAL_START}},
                      {'_', {STATE_GROUP_BLOCKER_ON_HORIZONTAL_MIDDLE}},
                      {'>', {STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END}},
                      {'^', {STATE_GROUP_BLOCKER_ON_VERTICAL_START}},
                      {'|', {STATE_GROUP_BLOCKER_OFF_VERTICAL_MIDDLE}},
                      {'v', {STATE_GROUP_BLOCKER_ON_VERTICAL_END}}}},
        "G ^ B R R", "( | _ > R", "G v B Y Y");
    film.tap(3, 0);
    EXPECT_EQ(film.board.goals()[film.board.goals().GetGoalIdxIfExists(STATE_GROUP_BLOCKER_GOAL)]
                  .currentAmount.Value(),
        6);
    const std::string left = film.picture();
    EXPECT_EQ(left.find_first_of("(_>^|v"), std::string::npos) << left;
}

TEST(Fence, OneThatEndsInAnotherOutlivesItAndGoesInItsTurn) {
    Film film({.goals = {{STATE_GROUP_BLOCKER_GOAL, 9}, {COIN, 9}},
                  .marks = {{'(', {STATE_GROUP_BLOCKER_ON_HORIZONTAL_START}},
                      {'_', {STATE_GROUP_BLOCKER_ON_HORIZONTAL_MIDDLE}},
                      {'>', {STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END}},
                      {'^', {STATE_GROUP_BLOCKER_ON_VERTICAL_START}},
                      {'v', {STATE_GROUP_BLOCKER_OFF_VERTICAL_END}}}},
        "G G ^ B Y Y", "( _ v _ _ >", "B Y B Y R R");
    film.tap(4, 2);
    EXPECT_EQ(film.picture(), picture("O O ^ O O O", "G G v B O O", "B Y B Y Y Y"));
    film.tap(0, 1);
    EXPECT_EQ(film.picture(), picture("O O O O O O", "O O O B O O", "B Y B Y Y Y"));
}
