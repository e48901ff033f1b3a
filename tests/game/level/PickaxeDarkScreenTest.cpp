#include "GameStage.h"

#include "content/AssetManager.h"
#include "level/PickaxeDarkScreenController.h"
#include "ui/Canvas.h"

#include <gtest/gtest.h>

TEST(PickaxeDarkScreen, LiesBehindTheBoardForAsLongAsAPickaxeIsArmed) {
    GameStage stage;
    AssetManager& assets = stage.game().assetManager;
    SceneObject& main = *assets.instantiate("Assets/Bundles/levelui/MainLUI");
    SceneObject& level = *assets.instantiate("Assets/Bundles/levelui/LevelUI");
    PickaxeDarkScreenController dark(main, level, assets);
    for (int i = 0; i < 2; ++i) {
        dark.Activate();
        dark.Activate();
        EXPECT_TRUE(level.find("DarkAreaPanel(Clone)"));
        EXPECT_EQ(level.get<Canvas>()->order(), -1);
        EXPECT_LT(main.get<Canvas>()->order(), -1);
        dark.Deactivate();
        dark.Deactivate();
        EXPECT_FALSE(level.find("DarkAreaPanel(Clone)"));
        EXPECT_EQ(level.get<Canvas>()->order(), 0);
    }
}
