#include "board/support/Film.h"
#include "catalogue/CreatureTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

namespace {

// A chain from the first cell through the others.
std::function<void(Level&)> chain(int x, int y, std::vector<Vec2> tail) {
    return [x, y, tail](Level& level) {
        (*level.slots)[static_cast<std::size_t>(x)][static_cast<std::size_t>(y)]->tail = tail;
    };
}

const std::map<char, Mark> marks = {
    {'h', {HIVE}}, {'b', {BEE}}, {'V', {BANANA_CREATOR}}, {'v', {BANANA_CLUSTER}}};

}  // namespace

TEST(Bees, ComeACellNearerForEachThatWasWoken) {
    Film film(
        {.goals = {{HIVE, 1}, {COIN, 9}}, .marks = marks, .change = chain(0, 1, {{1, 1}, {2, 1}, {3, 1}})},
        "G B R R", "h . . .");
    EXPECT_EQ(film.picture(), picture("G B R R", "h b b b"));
    film.tap(2, 0);
    EXPECT_EQ(film.picture(), picture("G B O O", "h b O O")) << "two of three were woken";
    EXPECT_EQ(film.collected(), 0);
    film.board.replacePieceOnBoard(film.at(1, 0), *Piece::createInstance(film.board, LINE_1_ROCKET_VERT));
    film.tap(1, 0);
    EXPECT_EQ(film.picture(), picture("O O O O", "G O O O")) << "the hive goes with the last one";
    EXPECT_EQ(film.board.goals()[film.board.goals().GetGoalIdxIfExists(HIVE)].currentAmount.Value(), 1);
}

TEST(Bananas, FallTogetherWhenOneBunchIsEmpty) {
    Film film(
        {.goals = {{BANANA_CREATOR, 1}, {COIN, 9}}, .marks = marks, .change = chain(0, 1, {{1, 1}, {2, 1}})},
        "G R O O", "V . . R");
    for (int turn = 1; turn < 5; ++turn) film.tap(2, 0);
    EXPECT_EQ(film.picture(), picture("G R O O", "V v v R")) << "a bunch loses one banana in a turn";
    film.tap(2, 0);
    EXPECT_EQ(film.picture(), picture("O O O O", "G R O R"));
}

TEST(Chains, LeaveAloneWhatHasNoHeadAndWhatALevelMisplaced) {
    Film film({.marks = marks, .change = chain(0, 1, {{0, 1}, {1, 1}, {1, 1}, {7, 7}})}, "R R b", "h . v");
    EXPECT_EQ(film.picture(), picture("R R b", "h b v"));
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("O O b", "O O v"));
}
