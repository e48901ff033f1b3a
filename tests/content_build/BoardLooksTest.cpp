#include "BoardLooks.h"

#include <gmock/gmock.h>

TEST(BoardLooks, NameWhatIsMissing) {
    const auto missing = missingOnBoards([](const std::string& key) {
        return key != "Assets/Bundles/board/pieces/ice-2-hit" && key != "sounds/crab-move";
    });
    EXPECT_THAT(missing, testing::ElementsAre("Assets/Bundles/board/pieces/ice-2-hit", "sounds/crab-move"));
}
