#include "engine/render/Drawn.h"
#include "render/Components.h"
#include "scene/Template.h"

#include <gtest/gtest.h>

namespace {

struct Effects : Drawn {
    SceneObject& make(const char* json) {
        ComponentTypes types;
        addRenderComponents(types);
        return scene.instantiate(*Template::read(parseJson(json, "Effect"), "Effect", types, nullptr));
    }
};

TEST(LightShapes, ARingGrowsInItsShapeAndIsGone) {
    Effects world;
    world.make(
        R"({"Ring": {"delay": 0.1, "life": 0.2, "shape": "square", "radiusOverLife": [2, 4], "widthOverLife": [1]}})");
    const glm::vec2 early(1.5f, 0), late(2.6f, 0), corner(2.4f, 2.4f);
    EXPECT_EQ(world.colourAt(early), "#000000") << "its time has not come";
    world.frame(0.1);
    EXPECT_EQ(world.colourAt(early), "#ffffff");
    EXPECT_EQ(world.colourAt(corner), "#000000");
    world.frame(0.08);
    EXPECT_EQ(world.colourAt(early), "#000000");
    EXPECT_EQ(world.colourAt(late), "#ffffff");
    EXPECT_EQ(world.colourAt(corner), "#ffffff") << "a round one would not reach it";
    world.frame(0.1);
    EXPECT_EQ(world.colourAt(late), "#000000");
}

TEST(LightShapes, AFlashIsBrightInTheMiddleAndHasPoints) {
    Effects world;
    world.make(R"({"Flash": {"life": 1, "points": 4, "inner": 0.3, "uneven": 0, "radiusOverLife": [4],
        "core": "#ffffff", "colourOverLife": ["#ff0000"]}})");
    EXPECT_EQ(world.colourAt({0, 0}).substr(0, 4), "#fff");
    const std::string tip = world.colourAt({3, 0});
    EXPECT_TRUE(tip.starts_with("#ff") && tip != "#ffffff") << tip;
    EXPECT_EQ(world.colourAt({2, 2}), "#000000");
}

TEST(LightShapes, ATrailLiesWhereItsObjectWasAndFollowsIt) {
    Effects world;
    SceneObject& comet = world.make(R"({"Trail": {"life": 0.5, "widthOverLife": [2]}})");
    for (int i = 0; i <= 10; ++i) {
        comet.setPosition({static_cast<float>(i) * 0.6f - 3, 0, 0});
        world.frame(0.02);
    }
    EXPECT_EQ(world.colourAt({0, 0.8f}), "#ffffff");
    EXPECT_EQ(world.colourAt({0, 1.3f}), "#000000");
    for (int i = 0; i < 30; ++i) world.frame(0.02);
    EXPECT_EQ(world.colourAt({0, 0.8f}), "#000000");
}

}  // namespace
