#include "BoardLooks.h"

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
