#include "engine/render/Drawn.h"

#include <gtest/gtest.h>

namespace {

constexpr Colour red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

TEST(Painter, NearerCoversFartherUnlessOrderOrLayerSayOtherwise) {
    Drawn world;
    world.scene.shared<Visuals>().layers = {"Default", "Popups"};
    SpriteRenderer& near = world.square(red, {0, 0, 0});
    SpriteRenderer& far = world.square(green, {0, 0, 0.0001f});
    EXPECT_EQ(world.colourAt({0, 0}), "#ff0000");
    far.setOrder(1);
    EXPECT_EQ(world.colourAt({0, 0}), "#00ff00");
    near.setSorting("Popups", -5);
    EXPECT_EQ(world.colourAt({0, 0}), "#ff0000");
    near.setVisible(false);
    EXPECT_EQ(world.colourAt({0, 0}), "#00ff00");
}

}  // namespace
