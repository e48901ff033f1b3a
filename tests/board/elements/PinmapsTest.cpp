#include "elements/Pinmaps.h"

#include "board/support/Film.h"
#include "catalogue/AllPieceTypes.h"
#include "pieces/PieceFactory.h"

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

// Whatever happens to the parts that can be reached, the map stays until its pins are out.
TEST(Pinmap, MayLieOverAPartOfAWidePiece) {
    int pieces = 0;
    for (int type = 0; type < static_cast<int>(pieceTypeCount); ++type) {
        std::vector<Point> cells = {{0, 0}};
        std::ranges::copy(furtherCells(elementRule(EPieceType(type)).shape), std::back_inserter(cells));
        if (cells.size() == 1 || !pieceFactory().find(EPieceType(type))) continue;
        ++pieces;
        for (const Point covered : cells) {
            SCOPED_TRACE(testing::Message() << enumName(EPieceType(type)) << " under a map at " << covered.x
                                            << ',' << covered.y);
            const auto draw = [&](Level& level) {
                for (const Point part : cells)
                    (*level.slots)[std::size_t(1 + part.x)][std::size_t(1 + part.y)]->type = UNKNOWN;
                (*level.slots)[1][1]->type = EPieceType(type);
                Cell& cell = *(*level.slots)[std::size_t(1 + covered.x)][std::size_t(1 + covered.y)];
                cell.layers = {PINMAP0};
                cell.pins = 5;
            };
            Film film({.change = draw}, "G B G B", "B G B G", "G B G B", "R R R R");
            const Slot& under = film.at(1 + covered.x, 1 + covered.y);
            for (int hits = 0; hits < 4; ++hits)
                for (const Point part : cells)
                    if (Slot& slot = film.at(1 + part.x, 1 + part.y); slot.m_filledWith && &slot != &under) {
                        if (slot.m_filledWith->hit(nullptr, -1)) slot.removeFilled();
                        film.settle();
                        ASSERT_TRUE(under.IsUnderPinmap());
                    }
            under.m_filledWith->powupActivate(
                Piece::createInstance(film.board, SUPER_COLOR_ROCKET_0_0), EDirection::LEFT);
            film.run(3);
            film.tap(0, 3);
            EXPECT_FALSE(under.IsUnderPinmap());
            EXPECT_TRUE(under.m_filledWith && under.m_filledWith->m_inSlot == &under);
        }
    }
    EXPECT_GT(pieces, 10);
}

TEST(Pinmap, LetsAParcelBeOpenedFromItsOtherHalf) {
    Film film({.marks = {{'D', {DOUBLE_PACKAGE_1}}, {'2', {DOUBLE_PACKAGE_2}}, {'m', {UNKNOWN, {PINMAP0}}},
                   {'M', {PINMAP0, {PINMAP0}}}},
                  .change = [](Level& level) { (*level.slots)[1][1]->pins = 5; }},
        "R D B", "R m G");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("O 2 B", "O M G"));
}

// `_` is a further cell of the jar.
TEST(Pinmap, HoldsAFallingPieceOfWhichItCoversAPart) {
    Film film({.marks = {{'J', {MULTI_SLOT_DROPPER}}, {'_', {UNKNOWN}}, {'m', {UNKNOWN, {PINMAP0}}},
                   {'M', {PINMAP0, {PINMAP0}}}},
                  .change = [](Level& level) { (*level.slots)[2][1]->pins = 5; }},
        "B _ _ G",  //
        "G J m B",  //
        "B R R G");
    film.tap(1, 2);
    EXPECT_EQ(film.at(1, 1).m_filledWith->m_type, MULTI_SLOT_DROPPER);
    EXPECT_TRUE(film.at(2, 1).IsUnderPinmap());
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
