#include "tables/BoardLooks.h"

#include "board_view/BoardDrawer.h"

#include <gmock/gmock.h>

TEST(BoardLooks, NameWhatIsMissing) {
    const auto missing = missingOnBoards([](const std::string& key) {
        return !key.ends_with("/ice-2-hit") && !key.ends_with("/tree-stump-trail-fx") &&
               key != "sounds/crab-move";
    });
    EXPECT_THAT(missing,
        testing::ElementsAre("Assets/Bundles/board/pieces/ice-2-hit", "Assets/Bundles/board/pops/ice-2-hit",
            "Assets/Bundles/board/items/tree-stump-trail-fx", "sounds/crab-move"));
}

TEST(BoardLooks, NameEndsThatTheirRowsDeny) {
    const auto denied = deniedEnds(
        [](const std::string& key) { return key.ends_with("/ice") || key.ends_with("/snail-red"); });
    EXPECT_THAT(denied, testing::ElementsAre("Assets/Bundles/board/pops/snail-red"));
}

TEST(BoardLooks, NameTheTemplatesThatABoardLeavesOut) {
    SceneObject board("Quorb");
    board.addChild("Drawer").add<Quorb::BoardDrawer>();
    EXPECT_THAT(unnamedOnBoards(board), testing::Contains("BoardDrawer.templates.BoosterLeague"));
}
