/*
 * Plays a tile board and a queue of records in small worlds whose time moves only when a test asks
 * for frames. The board tests retag tiles to lay out the groups they need and then click one. The
 * queue test lets crashes happen and compares how far the writing got in two worlds that share a
 * folder.
 */
#include "BoardManager.h"
#include "PersistentQueueTest.h"
#include "TemporaryFolder.h"
#include "scene/Scene.h"

#include <gtest/gtest.h>

namespace {

struct World {
    Clock clock{Clock::Drive::byHand};
    Tweens tweens;
    // Members are made in the order they are declared, so the clock, tweens and routines have to
    // stand before the scene that takes them.
    Routines routines{clock};
    Scene scene{clock, tweens, routines};
    void frames(int count) {
        for (; count > 0; --count) {
            clock.nextFrame(1.0 / 60);
            scene.frame();
            scene.endFrame();
        }
    }
};

// A tile that remembers what it was told.
class Told : public Component {
public:
    int moved = 0, played = 0;
    void StartTranslation(int by) { moved += by; }
    void Play() { ++played; }
    static constexpr auto methods() {
        return std::tuple{method("StartTranslation", &Told::StartTranslation), method("Play", &Told::Play)};
    }
};

Asset<Template> tile(const std::string& tag) {
    auto root = std::make_unique<SceneObject>(tag);
    root->setTag(tag);
    root->add<Told>();
    return std::make_shared<Template>(std::move(root));
}

TEST(BoardManager, ATapTakesTheGroupAndTheColumnCloses) {
    World world;
    auto& board = world.scene.create("Manager").add<BoardManager>();
    board.columns = 1;
    board.rows = 4;
    board.items = {tile("red")};
    board.outerWallTiles = {tile("wall")};
    world.frames(1);
    // Four tiles and the wall around them: a frame about 1 by 4 cells has 3 * 6 - 4 = 14.
    EXPECT_EQ(board.boardHolder()->children().size(), 4 + 14);
    EXPECT_EQ(board.boardHolder()->localPosition(), glm::vec3(0.5f, -1.5f, 0));
    // All tiles come from the one red template, so now rows 0 and 1 are red and rows 2 and 3 blue.
    for (const int row : {2, 3}) board.tileAt(0, row)->setTag("blue");
    const Ref<SceneObject> blue = board.tileAt(0, 2), red = board.tileAt(0, 0);

    board.onItemClicked(*board.tileAt(0, 0));
    // The board has its new order as soon as the click returns: the blue tile of row 2 is in row
    // 0, told once to move by 2, and row 2 is empty. Only the frames below remove the red tile and
    // fill the column up to row 3 again.
    EXPECT_EQ(board.tileAt(0, 0), blue.get());
    EXPECT_EQ(blue->get<Told>()->moved, 2);
    EXPECT_EQ(blue->get<Told>()->played, 1);
    EXPECT_FALSE(board.tileAt(0, 2));
    world.frames(30);
    EXPECT_FALSE(red);
    EXPECT_TRUE(board.tileAt(0, 3));
}

TEST(BoardManager, ATileAloneStays) {
    World world;
    auto& board = world.scene.create("Manager").add<BoardManager>();
    board.columns = board.rows = 2;
    board.items = {tile("red")};
    world.frames(1);
    SceneObject& alone = *board.tileAt(0, 0);
    // Its neighbours stay red, so its group is this one tile and the click must leave it in place.
    alone.setTag("blue");
    board.onItemClicked(alone);
    world.frames(30);
    EXPECT_EQ(board.tileAt(0, 0), &alone);
}

// Damaged records are logged as errors, which fail the test.
TEST(PersistentQueue, KeepsItsRecordsThroughCrashesAtAnyTime) {
    const TemporaryFolder folder;
    std::uint32_t written = 0;
    for (const std::uint32_t run : {1u, 2u}) {
        // Only the folder outlives a world, so the second run has to find the first one's records
        // there and write on past its last number.
        World world;
        auto& test = world.scene.create("Queue").add<PersistentQueueTest>();
        test.folder = folder.path();
        test.random.seed(run);
        world.frames(300);
        EXPECT_GT(test.crashes(), 10);
        EXPECT_GT(test.lastWritten(), written);
        written = test.lastWritten();
    }
}

}  // namespace
