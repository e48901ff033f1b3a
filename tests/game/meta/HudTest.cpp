#include "GameStage.h"

#include "content/AssetManager.h"
#include "meta/MetaGame.h"
#include "render/Material.h"
#include "ui/Image.h"

#include <gtest/gtest.h>

namespace {

class IslandHud : public testing::Test, protected GameStage {
protected:
    float glint() {
        const Asset<Material>& look = driver.need("ButtonPlay").get<Image>()->sharedMaterial();
        return look->values.number("_GlintProgress").value_or(0);
    }
};

TEST_F(IslandHud, ItsButtonsGlintNowAndThenUnlessAPopupIsOpen) {
    driver.waitFor(
        "the glint", [&] { return glint() != 0; }, 16);
    driver.wait(0.3);
    EXPECT_GT(glint(), 1.1f);
    EXPECT_LT(glint(), 1.47f);
    driver.wait(0.5);
    EXPECT_GT(glint(), 2.2f);
    driver.wait(0.4);
    EXPECT_GT(driver.need("ButtonPlay").localScale().x, 1.01f);
    driver.wait(0.5);
    EXPECT_EQ(driver.need("ButtonPlay").localScale().x, 1);

    island().display().setActiveUI(false);
    island().display().setActiveUI(true);
    EXPECT_EQ(glint(), 0);
    SceneObject* popup = game().assetManager.OpenPopup("Assets/Bundles/popup/EarnStarsInfo");
    driver.wait(16);
    popup->destroy();
    driver.wait(0.1);
    EXPECT_EQ(glint(), 0);
}

}  // namespace
