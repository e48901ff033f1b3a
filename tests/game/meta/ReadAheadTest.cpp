#include "GameStage.h"

#include "content/AssetManager.h"

#include <gtest/gtest.h>

namespace {

TEST(ReadAheadTest, KeepsWhatThePlayerMayOpenAlsoOnceThatBecomesMore) {
    GameStage stage;
    const auto isKept = [&](std::string_view popup) {
        const auto read = stage.game().assetManager.LoadCommonAsset(popup).shared();
        return read.use_count() > 2;  // besides this reference and the store's own
    };
    constexpr std::string_view beforeLevel = "Assets/Bundles/popup/PlayPopup/playPopupRegular",
                               clubs = "Assets/Bundles/popup/Club/Club";
    stage.driver.wait(2);
    EXPECT_TRUE(isKept(beforeLevel));
    EXPECT_FALSE(isKept(clubs));
    stage.set(WhiteboardPredefinedId::CURRENT_LEVEL, 60);
    stage.driver.wait(2);
    EXPECT_TRUE(isKept(clubs));
}

}  // namespace
