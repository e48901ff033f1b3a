#include "GameStage.h"
#include "engine/render/Drawn.h"
#include "meta/MetaGame.h"
#include "meta/SeaRenderer.h"

#include <gtest/gtest.h>

namespace {

TEST(Sea, LeavesNoGapsWhereverTheCameraIs) {
    Drawn world;
    world.camera->setBackground(Colour{1, 0, 0, 1});
    world.camera->object().setAngles({30, 45, 0});
    auto& sea = world.scene.create("Water").add<SeaRenderer>();
    sea.material().shader = Shader::load("sea");
    // Two seas meet at the edge of this circle. The edge runs through some of the pictures.
    sea.values().set("_Other", glm::vec3(30, 8, 12));
    for (const float zoom : {2.f, 4.3f, 9.f})
        for (const glm::vec3& at : {glm::vec3(0.3f, 0, 0.1f), {-31.7f, 3, 12.2f}, {25, 1, 19}}) {
            world.camera->setOrthographicSize(zoom);
            world.camera->object().setPosition(at - world.camera->object().rotation() * glm::vec3(0, 0, 50));
            world.draw();
            const Picture picture = world.painter->picture();
            int gaps = 0;
            for (std::size_t i = 0; i < picture.rgba.size(); i += 4)
                gaps += picture.rgba[i] == 255 && picture.rgba[i + 1] == 0;
            EXPECT_EQ(gaps, 0) << "zoom " << zoom << " at " << at.x << ", " << at.z;
        }
}

// No sea is drawn under land. But the player can look beyond the cliffs of the second island, where the sea
// must be seen.
TEST(Sea, IsThereWhereverLandDoesNotCoverIt) {
    GameStage stage({.screen = {.width = 800, .height = 360}, .fetched = true, .wholeIsland = true});
    stage.travelTo(2);
    stage.island().camera()->JumpToTarget({38, 0, 54});
    stage.driver.wait(0.5);
    const auto drawnOver = [&](const Colour& background) {
        for (Camera* camera : stage.engine.scene.shared<Visuals>().cameras())
            if (camera->background()) camera->setBackground(background);
        stage.engine.frame(0);
        return stage.engine.picture().rgba;
    };
    EXPECT_TRUE(drawnOver({0, 0, 0}) == drawnOver({1, 0, 1})) << "one sees through the world";
}

}  // namespace
