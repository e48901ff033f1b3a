#include "board/support/Film.h"
#include "design/LevelPicture.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <set>

namespace {

// Remembers at which height each object was drawn last, and the longest way that any object has fallen or
// risen within a frame.
struct Watcher : HeadlessView {
    using HeadlessView::HeadlessView;
    void setPosition(ViewObject object, float, float y, float) override {
        if (!object) return;  // the piece was popped on its way
        const auto [seen, isNew] = drawn.try_emplace(object.id, y);
        if (!isNew) longest = std::max(longest, std::abs(y - seen->second));
        seen->second = y;
    }
    void Hide(ViewObject object) override { hidden.insert(object.id); }
    void Show(ViewObject object) override { hidden.erase(object.id); }
    std::set<std::uint32_t> hidden;
    std::map<std::uint32_t, float> drawn;
    float longest = 0;
};

}  // namespace

// A random cell is tapped in every frame. So many pieces are sent on while they are still in the air.
TEST(Motion, FallingPiecesNeverJump) {
    Level file = Level::New({});
    file.goals = {{EPieceType::COIN, 1}};
    file.turnsMax = 200;
    for (int seed = 1; seed <= 20; ++seed) {
        PlayedBoard<Watcher> played;
        played.begin(file, seed);
        // Forgets where the tiles were drawn before the first frame: putting them into place isn't falling.
        played.view.drawn.clear();
        std::mt19937 random(1);
        for (int frame = 0; frame < 60 * 60; ++frame) {
            played.step();
            played.board.click({static_cast<float>(random() % 12), static_cast<float>(random() % 9)});
        }
        EXPECT_LT(played.board.turns().GetTurnsLeft(), 150);
        EXPECT_LT(played.view.longest, 0.8f) << seed;
    }
}

// When a jar leaves, the tiles above it only begin to fall, while new ones already come down from above
// the board.
TEST(Motion, NothingIsOvertakenWhereAJarLeaves) {
    PlayedBoard<Watcher> played;
    played.begin(readLevelPicture(R"(moves 9
tiles RB
mark D DROPPER
collect 1 DROPPER

board
 B
 R
 D
 R
 R
)",
                     "jar"),
        1);
    const auto drawnAt = [&](int row) {
        const Piece* const tile = played.board.grid().at(0, row)->m_filledWith;
        return tile ? std::optional(played.view.drawn[tile->m_sprite.id]) : std::nullopt;
    };
    float nearest = 1;
    played.board.click({0, 4});
    for (int frame = 0; frame < 240; ++frame) {
        played.step();
        for (int row = 1; row < 5; ++row)
            if (const auto upper = drawnAt(row - 1), lower = drawnAt(row); upper && lower && *upper > 0)
                nearest = std::min(nearest, *lower - *upper);
    }
    EXPECT_EQ(played.level.wins, 1);
    EXPECT_GT(nearest, 0.6f);
}

TEST(Motion, AJarLeavesThoughSomebodyTapsOn) {
    PlayedBoard<> played;
    played.begin(readLevelPicture(R"(moves 99
tiles RBG
mark D DROPPER
collect 1 DROPPER

board
 R  R  B  B  G  G  R  R
 B  B  G  G  R  R  B  B
 G  G  R  R  B  B  G  G
 R  R  B  D  G  G  R  R
 B  B  G  R  R  R  B  B
)",
                     "quick"),
        1);
    played.step();
    played.board.click({3, 4});
    for (int frame = 0; frame < 180; ++frame) {
        played.step();
        for (int x = 0; x < 8 && frame % 20 == 0; ++x) played.board.click({static_cast<float>(x), 0});
    }
    EXPECT_TRUE(played.board.goals()[0].reached());
}

TEST(Motion, ATileThatIsSentOnBetweenTwoPortalsIsSeenAgain) {
    PlayedBoard<Watcher> played;
    played.begin(readLevelPicture(R"(moves 9
tiles RB
collect 9 BALL_RED

board
    B
    R
 R
 B
 R

portal 1 1 0 2
)",
                     "portals"),
        1);
    played.board.grid().at(0, 2)->removeFilled();
    for (int frames = 0; frames < 60 && played.view.hidden.empty(); ++frames) played.step();
    ASSERT_FALSE(played.view.hidden.empty());
    played.board.grid().at(0, 4)->removeFilled();
    for (int frames = 0; frames < 120; ++frames) played.step();
    EXPECT_TRUE(played.view.hidden.empty());
}

// A tile falls into an entrance in row 2 and out of an exit in row 5. It is drawn from row 4 on, and hidden
// until it is through.
TEST(Motion, APortalBendsTheFall) {
    Film film({.change = [](Level& file) { (*file.slots)[1][5]->portal = 2 * 2; }},  //
        "R -", "B -", "R -", "- -", "- -", "- G", "- B");
    const std::vector<Slot*> path = {&film.at(1, 5), &film.at(0, 2)};
    PortalJumps jumps;
    float end = 5;
    jumps.build(path, end);
    EXPECT_EQ(end, 3);
    EXPECT_EQ(jumps.getPortalTransfer(1.9f), (Vec2{0, 0}));
    EXPECT_EQ(jumps.getPortalTransfer(2), (Vec2{1, 2}));
    EXPECT_FALSE(jumps.hides(1.9f));
    EXPECT_TRUE(jumps.hides(2));
    EXPECT_TRUE(jumps.hides(2.5f));
    EXPECT_FALSE(jumps.hides(3));
}
