// The chest from which everything comes that was paid for with money.

#include "GameStage.h"

#include "content/AssetManager.h"
#include "content/BalanceData.h"
#include "content/BankPrice.h"
#include "render/Visuals.h"
#include "ui/Canvas.h"
#include "ui/Text.h"
#include "widgets/Goods.h"

namespace {

TEST(BoughtTest, EverythingInTheGreatestPackCanBeRead) {
    for (const int width : {240, 320, 400}) {  // a tablet, a television, a long phone
        SCOPED_TRACE(width);
        GameStage stage({.screen = {.width = width, .height = 180}, .wholeIsland = true});
        AssetManager& assets = stage.game().assetManager;
        auto products = balanceFrom<std::vector<BankPrice>>(
            assets.GetDynamicTextAsset("Assets/Bundles/BalanceBank.json"));
        ASSERT_TRUE(products);
        Purse::Amounts goods;
        for (BankPrice& product : *products) {
            product.AddRewards();
            if (product.goods().size() > goods.size()) goods = product.goods();
        }
        Goods::flyFromChest(assets, goods);
        stage.driver.wait(2);
        const glm::vec2 screen(stage.engine.scene.shared<Visuals>().screen);
        std::vector<std::pair<glm::vec2, glm::vec2>> read;
        for (const Text* text : stage.driver.need("Chest").parent()->getAllBelow<Text>()) {
            if (text->object().name() != "Amount") continue;
            const std::array<glm::vec3, 4> corners = text->object().worldCorners();
            const Canvas& canvas = *text->object().getAbove<Canvas>();
            const glm::vec2 from = canvas.worldToScreen(corners[0]), to = canvas.worldToScreen(corners[2]);
            SCOPED_TRACE(text->text());
            EXPECT_GE(from.x, 0);
            EXPECT_LE(to.x, screen.x);
            EXPECT_GT(to.y - from.y, screen.y / 25);
            for (const auto& [left, right] : read)
                EXPECT_TRUE(from.x >= right.x || to.x <= left.x || from.y >= right.y || to.y <= left.y);
            read.emplace_back(from, to);
        }
        EXPECT_EQ(read.size(), goods.size());
    }
}

}  // namespace
