#include "board/support/Film.h"
#include "catalogue/BlockTypes.h"
#include "catalogue/CoverTypes.h"
#include "support/ExpectLog.h"

#include <gtest/gtest.h>

using enum EPieceType;

namespace {

constexpr int index(int x, int y, int width) { return x + y * width; }

Film::Setting withCells(std::function<void(CellGrid&)> change) {
    return {.change = [change](Level& level) { change(*level.slots); }};
}

}  // namespace

TEST(Fall, ABlockHoldsUpWhatLiesAboveIt) {
    Film film({.marks = {{'#', {STATIC_BLOCK_3}}, {'+', {STATIC_BLOCK_2}}}},  //
        "R B",                                                                //
        "# B",                                                                //
        "G G",                                                                //
        "Y P");
    film.tap(0, 2);
    EXPECT_EQ(film.picture(), picture("R O",  //
                                  "+ B",      // the pop below has turned the block `#` into `+`
                                  ". B",      //
                                  "Y P"));
}

TEST(Fall, IceTravelsWithItsTileAndACageHoldsIts) {
    Film film({.marks = {{'c', {BALL_BLUE, {CAGE}}}}},  //
        "r P c",                                        //
        "B P Y",                                        //
        "G G G");
    film.tap(1, 2);
    // The pop below breaks neither the ice nor the cage: they touch no popped cell.
    EXPECT_EQ(film.picture(), picture("O O c",  //
                                  "r P .",      //
                                  "B P Y"));
}

// The player doesn't have to wait until all tiles have landed.
TEST(Fall, TheNextTapCountsHalfASecondBeforeTheLastOneLands) {
    Film film("R B G",  //
        "P G B",        //
        "Y P Y",        //
        "G G B",        //
        "R R Y");
    film.touch(0, 4);
    film.run(0.1);
    film.touch(0, 3);
    EXPECT_EQ(film.moves(), 19) << "too early";
    while (film.board.times().GetEndAnimationTimeOutSec() > 0.5) film.step();
    film.step();
    EXPECT_GT(film.board.gravity().fallingBlocks(), 0);
    film.touch(0, 4);
    EXPECT_EQ(film.moves(), 18);
    film.settle();
    EXPECT_EQ(film.board.gravity().fallingBlocks(), 0);
    EXPECT_EQ(film.picture(), picture("O O G",  //
                                  "O O B",      //
                                  "R B Y",      //
                                  "P G B",      //
                                  "Y P Y"));
}

// The entrance is the lowest cell of the left column, the exit the top of the right one.
TEST(Portal, PiecesGoOnBelowTheExitAndNothingComesDownBelowTheEntrance) {
    Film film(withCells([](CellGrid& cells) { cells[1][3]->portal = index(0, 1, 2); }),  //
        "R -",                                                                           //
        "B -",                                                                           //
        "Y -",                                                                           //
        "P G",                                                                           //
        "P G");
    film.tap(1, 3);
    EXPECT_EQ(film.picture(), picture("O -",  //
                                  "O -",      //
                                  "Y -",      //
                                  "P R",      //
                                  "P B"));
    film.tap(0, 3);
    EXPECT_EQ(film.picture(), picture("O -", "O -", ". -", ". R", "Y B"));
}

// A tile that falls through a portal is hidden for one row, and no longer.
TEST(Portal, ShowsATileFromTheMomentItHasLanded) {
    struct Eyes : HeadlessView {
        using HeadlessView::HeadlessView;
        bool hidden = false;
        void Hide(ViewObject) override { hidden = true; }
        void Show(ViewObject) override { hidden = false; }
    };
    PlayedBoard<Eyes> played;
    Level file;
    file.turnsMax = 9;
    file.initChance = file.emitChance = {0, 1};
    file.slots = CellGrid(2, std::vector<std::optional<Cell>>(2));
    (*file.slots)[0][0] = Cell{.type = BALL_RED};
    (*file.slots)[1][1] = Cell{.type = BALL_EMPTY, .portal = 0};
    played.begin(file, 1);
    bool wasHidden = false;
    for (int frame = 0; frame < 300; ++frame) {
        played.step();
        wasHidden |= played.view.hidden;
    }
    EXPECT_EQ(played.board.gravity().fallingBlocks(), 0);
    EXPECT_TRUE(wasHidden);
    EXPECT_FALSE(played.view.hidden);
}

TEST(Portal, BadOnesAreLeftOut) {
    expectLog("The portal at (0,0) can't begin in cell 1");   // these portals would form a ring
    expectLog("The portal at (0,2) can't begin in cell 99");  // there is no such cell
    Film film(withCells([](CellGrid& cells) {
        cells[0][0]->portal = 1;
        cells[0][2]->portal = 99;
    }),
        "R", "R", "B");
    film.tap(0, 0);
    EXPECT_EQ(film.picture(), picture("O", "O", "B"));
}

TEST(Belt, DoesNotCarryAPartOfSomethingLarger) {
    expectLog("The belt at (0,0) can't lead to cell 1");
    expectLog("The belt at (1,0) can't lead to cell 2");
    Film film({.marks = {{'#', {MULTI_SLOT_STATIC_BLOCKER_9}}},
                  .change =
                      [](Level& level) {
                          (*level.slots)[0][0]->conveyorBelt = index(1, 0, 4);
                          (*level.slots)[1][0]->conveyorBelt = index(2, 0, 4);
                      }},
        "Y # . R", "Y . . R");
    film.tap(0, 0);
    film.run(1);
    EXPECT_EQ(film.at(1, 0).m_filledWith->m_type, MULTI_SLOT_STATIC_BLOCKER_9);
}

TEST(Belt, CarriesEveryPieceOneCellOnAfterEachMove) {
    Film film(withCells([](CellGrid& cells) {
        cells[0][0]->conveyorBelt = index(1, 0, 3);
        cells[1][0]->conveyorBelt = index(2, 0, 3);  // from the last cell the belt leads back to the first
    }),
        "R B g",  //
        "Y P Y",  //
        "P G G");
    film.tap(1, 2);
    film.run(0.5);
    EXPECT_EQ(film.picture(), picture("O R O",  // R O O before the belt moved
                                  "Y B g",      //
                                  "P P Y"));
}

TEST(Belt, LeavesBubblesWhereTheyAre) {
    Film film({.marks = {{'b', {BALL_BLUE, {BUBBLE_1}}}},
                  .change =
                      [](Level& level) {
                          (*level.slots)[0][0]->conveyorBelt = index(1, 0, 3);
                          (*level.slots)[1][0]->conveyorBelt = index(2, 0, 3);
                      }},
        "R b G",  //
        "Y P R",  //
        "Y G P");
    film.tap(0, 1);
    film.run(0.5);
    EXPECT_EQ(film.at(2, 0).m_filledWith->m_type, BALL_BLUE);
    EXPECT_FALSE(film.at(2, 0).ContainsLayer(BUBBLE_1));
    EXPECT_TRUE(film.at(1, 0).ContainsLayer(BUBBLE_1));
}
