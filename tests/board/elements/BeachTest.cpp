#include "board/support/Film.h"
#include "catalogue/CreatureTypes.h"

#include <gtest/gtest.h>

using enum EPieceType;

namespace {

// The letters of the pictures: s is sand, c sand with a crab, h sand with a shell, H a crab under its shell.
Film::Setting beach() {
    return {.goals = {{CRAB, 9}, {SAND, 9}},
        .marks = {{'s', {SAND}}, {'c', {SAND, {CRAB}}}, {'h', {SAND, {SEASHELL}}},
            {'H', {SAND, {CRAB, SEASHELL}}}}};
}

int collected(Film& film, EPieceType type) {
    return film.board.goals()[film.board.goals().GetGoalIdxIfExists(type)].currentAmount.Value();
}

}  // namespace

TEST(Crab, WalksToOtherSandAndComesAlongWhenThereIsNone) {
    Film film(beach(), "R R c s - c");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O O O c - c");
    EXPECT_EQ(collected(film, CRAB), 0);
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), "O O O O - c");
    EXPECT_EQ(collected(film, CRAB), 1);
}

TEST(Crab, WithoutItsShellHidesUnderAFreeOneOrElseMovesAside) {
    struct Case {
        const char *before, *after;
    };
    for (const Case& c : {Case{"R R H - - h", "O O s - - H"}, Case{"R R H s - -", "O O s c - -"},
             Case{"R R H - - H", "O O c - - H"}}) {
        Film film(beach(), c.before);
        film.tap(0, 0);
        EXPECT_EQ(film.picture(), c.after);
        EXPECT_EQ(collected(film, SAND), 0) << "the shell shields the sand";
    }
}

TEST(Crab, WalksOnThoughAnotherIsTakenMeanwhile) {
    Film film(beach(), "H R R H s");
    film.touch(1, 0);  // both crabs lose their shells
    Piece& rocket = film.board.make<Piece>(SUPER_COLOR_ROCKET_1_0);
    film.at(0, 0).removeLayersIf(
        [&](Piece& layer) { return layer.powupActivate(&rocket, EDirection::LEFT); });
    film.settle();
    EXPECT_EQ(film.picture(), "s O O s c");
}

TEST(Crab, TwoNeverTakeTheSameShell) {
    Film film(beach(), "H - -", "R R H", "- - -", "h - h");
    film.tap(0, 1);
    EXPECT_EQ(film.picture(), picture("O - -", "s O s", "- - -", "H - H"));
}

TEST(Crab, FallsWithItsSand) {
    Film film(beach(), "c B", "Y G", "R R");
    film.tap(0, 2);
    EXPECT_EQ(film.picture(), picture("O O", "c B", "Y G"));
}

TEST(Crab, IsTakenByAColourRocketTogetherWithShellAndSand) {
    Film film(beach(), "H h s - R R");
    Piece& rocket = film.board.make<Piece>(SUPER_COLOR_ROCKET_1_0);
    Slot& slot = film.at(0, 0);
    slot.removeLayersIf([&](Piece& layer) { return layer.powupActivate(&rocket, EDirection::LEFT); });
    if (slot.m_filledWith->powupActivate(&rocket, EDirection::LEFT)) slot.removeFilled();
    film.settle();
    EXPECT_EQ(film.picture(), "O h s - R R") << "nobody else moves";
    EXPECT_EQ(collected(film, CRAB), 1);
}
