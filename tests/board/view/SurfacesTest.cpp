#include "board/support/Film.h"
#include "design/LevelPicture.h"

#include <gtest/gtest.h>

namespace {

// Remembers which cells water and sand cover.
struct SurfaceView : HeadlessView {
    using HeadlessView::HeadlessView;
    std::vector<Vec2> water, sand;
    void redrawExpendRequired(std::span<const Vec2> cells) override {
        water.assign(cells.begin(), cells.end());
    }
    void redrawSandRequired(std::span<const Vec2> cells) override { sand.assign(cells.begin(), cells.end()); }
};

struct Shore : PlayedBoard<SurfaceView> {
    explicit Shore(const std::string& rows) {
        begin(readLevelPicture(
                  "moves 20\ntiles GY\nmark w EXPENDING_BLOCKER\nmark s SAND\nmark = LINE_1_ROCKET_HORZ\n"
                  "mark ( STATE_GROUP_BLOCKER_ON_HORIZONTAL_START\n"
                  "mark ) STATE_GROUP_BLOCKER_OFF_HORIZONTAL_END\n"
                  "mark t COLOR_BLOCKING_BLOCKER_BLUE\ncollect 99 BALL_GREEN\n" +
                      rows,
                  "shore"),
            1);
    }
    // Taps a cell. Returns how many cells water and sand cover: first before the tap, then after each change.
    std::string tap(float x, float y) {
        constexpr int frames = 5 * 60;
        for (int i = 0; i < frames; ++i) step();
        std::string seen = covered();
        board.click({x, y});
        for (int i = 0; i < frames; ++i) {
            step();
            if (const std::string now = covered(); !seen.ends_with(now)) seen += " " + now;
        }
        return seen;
    }
    [[nodiscard]] std::string covered() const { return std::to_string(view.water.size() + view.sand.size()); }
};

}  // namespace

TEST(Surfaces, AreThereBeforeTheFirstStep) {
    const Shore shore("board\n w  w  s\n R  G  s\n");
    EXPECT_EQ(shore.view.water.size(), 2);
    EXPECT_EQ(shore.view.sand.size(), 2);
}

TEST(Surfaces, GoCellByCellAsARocketComesToThem) {
    EXPECT_EQ(Shore("board\n =  w  w  w  w\n").tap(0, 0), "4 3 2 1 0");
    EXPECT_EQ(Shore("board\n =  s  s  s  s\n").tap(0, 0), "4 3 2 1 0");
}

TEST(Surfaces, WaterShowsWhenItsBlanketIsLifted) {
    EXPECT_EQ(Shore("board\n R  R  B  w  w\n\nblanket 3 0 2 1 2 BALL_RED\n").tap(0, 0), "0 2");
}

// Water and sand disappear when anything removes their pieces from the board, here a fence.
TEST(Surfaces, AndBlockedColoursEndWithTheirPieces) {
    Shore shore("board\n (  w  s  t  )\n B  B  G  R  R\n");
    EXPECT_TRUE(shore.board.IsBlocked(EPieceType::BALL_BLUE));
    EXPECT_EQ(shore.tap(3, 1), "2 0");
    EXPECT_FALSE(shore.board.IsBlocked(EPieceType::BALL_BLUE));
}
