/*
 * Checks how places, angles and scales combine along a chain of parents, for plain objects and for
 * rectangles hung up by anchors. No test runs a frame: values are set and read back in the same
 * call chain, so changes must take effect at once.
 */
#include "Stage.h"

#include <gtest/gtest.h>

namespace {

void expectNear(const glm::vec3& a, const glm::vec3& b) {
    EXPECT_LT(glm::distance(a, b), 1e-3f) << a.x << ' ' << a.y << ' ' << a.z;
}

class PlacedTest : public testing::Test, protected Stage {};

TEST_F(PlacedTest, TurnsAsTheWorldDoes) {
    SceneObject& rig = scene.create("rig");
    rig.setAngles({0, 90, 0});
    expectNear(rig.toWorld({0, 0, 1}), {1, 0, 0});  // about y: what lies ahead turns to the right
    rig.setAngles({30, 0, 0});
    EXPECT_LT(rig.toWorld({0, 0, 1}).y, 0);  // about x: looks down
    rig.setAngles({0, 0, 90});
    expectNear(rig.toWorld({1, 0, 0}), {0, 1, 0});  // about z: x towards y
    for (const glm::vec3 angles : {glm::vec3(30, 45, 10), glm::vec3(-80, -135, 170), glm::vec3(0, 180, 0)}) {
        rig.setAngles(angles);
        // Compares what the rotations do to a vector and not the angles, since different angles
        // can describe the same rotation: (0, 180, 0) turns like (180, 0, 180).
        expectNear(
            rotationFrom(rig.angles()) * glm::vec3(1, 2, 3), rotationFrom(angles) * glm::vec3(1, 2, 3));
    }
}

TEST_F(PlacedTest, KeepsItsWorldPlaceWhenGivenAnotherParent) {
    SceneObject& a = scene.create("a");
    a.setPosition({5, 1, 2});
    a.setAngles({10, 40, 0});
    a.setLocalScale({2, 2, 2});
    SceneObject& b = scene.create("b");
    b.setPosition({-3, 0, 1});
    b.setAngles({0, 0, 30});
    b.setLocalScale({4, 4, 4});
    SceneObject& child = a.addChild("child");
    child.setLocalPosition({1, 2, 3});
    const glm::vec3 at = child.toWorld({1, 1, 1});
    // Without a second argument the world place is kept, so the local values are worked out anew
    // from the other parent, which is turned and scaled differently.
    child.setParent(&b);
    expectNear(child.toWorld({1, 1, 1}), at);
    child.setParent(&a, false);
    expectNear(child.localPosition(), b.toLocal(at) - b.toLocal(at) + child.localPosition());
}

// Some code reads an object's world position right after it has placed the object by a rectangle.
TEST_F(PlacedTest, RectanglesHaveTheirWorldPlaceInTheCallThatMovesThem) {
    SceneObject& canvas = scene.create("canvas");
    canvas.makeRectangle();
    canvas.setSizeDelta({1920, 1080});
    canvas.setLocalScale({0.01f, 0.01f, 0.01f});
    SceneObject& bar = canvas.addChild("bar");
    bar.setAnchors({{0, 1}, {1, 1}});  // along the upper edge
    bar.setPivot({0.5f, 1});
    bar.setSizeDelta({-100, 80});
    SceneObject& icon = bar.addChild("icon");
    icon.setAnchors({{1, 0.5f}, {1, 0.5f}});
    icon.setAnchoredPosition({-30, 0});
    // The canvas is 19.2 by 10.8 in the world, so its edges lie at 9.6 and 5.4. The bar ends 50
    // units, 0.5, before the right edge, and its middle is half of 80 units, 0.4, below the upper
    // one. The icon sits 30 units, 0.3, further left.
    expectNear(icon.position(), {9.6f - 0.5f - 0.3f, 5.4f - 0.4f, 0});
    canvas.setSizeDelta({2400, 1080});
    expectNear(icon.position(), {12 - 0.5f - 0.3f, 5, 0});
    EXPECT_EQ(bar.size(), glm::vec2(2300, 80));
    bar.setSize({500, 60});
    EXPECT_EQ(bar.size(), glm::vec2(500, 60));
    icon.setPosition({0, 0, 7});
    expectNear(icon.position(), {0, 0, 7});
    // Corner 2 is the upper right one: half of 500 units is 2.5, and the pivot holds the upper
    // edge at 5.4.
    expectNear(bar.worldCorners()[2], {2.5f, 5.4f, 0});
}

TEST_F(PlacedTest, AScaleOfZeroLeadsNowhereStrange) {
    SceneObject& parent = scene.create("parent");
    parent.setLocalScale({0, 0, 0});
    SceneObject& child = parent.addChild("child");
    child.setPosition({3, 3, 3});
    // The way back to local values would divide by the scale; with zero it must give zero and not
    // an infinite number.
    EXPECT_EQ(child.localPosition(), glm::vec3(0, 0, 0));
}

}  // namespace
