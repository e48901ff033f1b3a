// Otto, who stands beside the shop where the screen has room for him.

#include "GameStage.h"

#include "packs/Picture.h"

#include <cstdlib>

namespace {

// How many columns of the picture somebody is seen in.
int columnsOf(GameStage& stage, std::string_view somebody) {
    const Picture with = stage.engine.picture();
    stage.driver.need(somebody).setActive(false);
    stage.driver.wait(0.1);
    const Picture without = stage.engine.picture();
    int columns = 0;
    for (int x = 0; x < with.width; ++x) {
        int most = 0;
        for (int y = 0; y < with.height; ++y)
            for (int colour = 0; colour < 3; ++colour) {
                const std::size_t at = static_cast<std::size_t>((y * with.width + x) * 4 + colour);
                most = std::max(most, std::abs(with.rgba[at] - without.rgba[at]));
            }
        columns += most > 12;
    }
    return columns;
}

TEST(KeeperTest, IsSeenWithHisFaceOrNotAtAll) {
    constexpr int height = 360;
    // A tablet, a television, and phones from 18:9 to 20:9.
    for (const int width : {480, 640, 720, 740, 760, 780, 800}) {
        SCOPED_TRACE(width);
        GameStage stage({.screen = {.width = width, .height = height}});
        stage.game().popups.OpenBankPopup();
        stage.driver.wait(1.5);
        stage.driver.need("ShopV3(Clone)/Shade/Pip").setActive(false);  // he moves
        stage.driver.wait(0.1);
        const SceneObject& place = stage.driver.need("ShopV3(Clone)/Shade/Otto");
        const float end = place.worldCorners()[2].x, ofHisCoat = place.find("Body")->worldCorners()[2].x;
        const int columns = columnsOf(stage, "ShopV3(Clone)/Shade/Otto");
        const bool hasRoom = width >= 740;
        EXPECT_EQ(columns > 0, hasRoom);  // not a strip of his coat either
        EXPECT_EQ(columns > height / 6, hasRoom);
        EXPECT_EQ(end > ofHisCoat, hasRoom) << "below the shop his coat would end in a straight line";
    }
}

}  // namespace
