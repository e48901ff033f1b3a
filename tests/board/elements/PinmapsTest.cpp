#include "elements/Pinmaps.h"

#include "board/support/Film.h"

#include <gtest/gtest.h>

using enum EPieceType;

TEST(Pinmap, LiesOverItsCellsUntilAllPinsAreOut) {
    Film film({.marks = {{'m', {BALL_PURPLE, {PINMAP0}}}, {'M', {PINMAP0, {PINMAP0}}}},
                  .change = [](Level& level) { (*level.slots)[0][1]->pins = 3; }},
        "R R G", "m m G", "B B G");
    EXPECT_EQ(film.picture(), picture("R R G", "M M G", "B B G"));
    film.tap(0, 1);
    EXPECT_EQ(film.moves(), 20);
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("O O G", "M M G", "B B G"))
        << "one of two pins is left, on the lower side";
    film.tap(0, 2);
    EXPECT_EQ(film.picture(), picture("O O G", "O O G", "P P G"));
}

TEST(Pinmap, HasItsPinsAtTheBorder) {
    using enum EDirection;
    struct Case {
        int code;
        std::array<int, 4> neighbors;  // left, right, up, down
        PinmapBuildData expected;
    };
    constexpr Case cases[] = {
        {4, {-1, -1, -1, 1}, {UP, DOWN, 1, 2, 4}},
        {4, {0, 0, -1, 0}, {UP, UNDEFINED, 3, 0, 4}},
        {7, {-1, 0, 0, 0}, {LEFT, UNDEFINED, 3, 0, 4}},
        {17, {-1, -1, 0, 0}, {UNDEFINED, UNDEFINED, 0, 0, 0}},
        {27, {-1, -1, -1, -1}, {RIGHT, LEFT, 3, 3, 27}},
        {27, {-1, 0, -1, -1}, {LEFT, UNDEFINED, 3, 0, 24}},
        {2, {-1, 0, -1, 0}, {UP, LEFT, 0, 1, 2}},
        {10, {-1, -1, -1, -1}, {UP, DOWN, 0, 0, 10}},
        {9, {0, 0, -1, 0}, {UP, UNDEFINED, 0, 0, 9}},
    };
    for (const Case& row : cases) {
        const PinmapBuildData data = BuildPinmapAmount(row.code, 0, row.neighbors);
        EXPECT_TRUE(data == row.expected)
            << row.code << ": " << enumName(data.dir1) << ' ' << data.dir1Count << ", " << enumName(data.dir2)
            << ' ' << data.dir2Count << ", " << data.code;
    }
}
