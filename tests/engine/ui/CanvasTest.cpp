#include "Screen.h"

#include "ui/Image.h"

#include <gtest/gtest.h>

namespace {

class CanvasTest : public testing::Test, protected Screen {};

void expectNear(const glm::vec3& a, const glm::vec3& b) {
    EXPECT_LT(glm::distance(a, b), 1e-3f) << a.x << ' ' << a.y << ' ' << a.z;
}

TEST_F(CanvasTest, HoldsATemplateOf1920x1080OnEveryScreen) {
    struct Case {
        glm::ivec2 screen;
        glm::vec2 size;
    };
    for (const auto& [screen, size] : {Case{{1920, 1080}, {1920, 1080}}, Case{{2400, 1080}, {2400, 1080}},
             Case{{800, 600}, {1920, 1440}}}) {
        scene.shared<Visuals>().screen = screen;
        const SceneObject& canvas = show(R"({"Canvas": {}})");
        EXPECT_LT(glm::distance(canvas.size(), size), 0.01f);
        expectNear(canvas.worldCorners()[2], {screen, 0});
    }
}

// The board reads its place from a rectangle in the same call that makes the rectangle.
TEST_F(CanvasTest, ItsRectanglesHaveTheirPlaceInFrontOfTheCameraAtOnce) {
    SceneObject& eye = scene.create("MainCamera");
    eye.setPosition({100, 0, -20});
    eye.add<Camera>().setOrthographicSize(5.4f);
    SceneObject& canvas = show(R"({"Canvas": {"camera": "MainCamera", "distance": 23},
        "children": [{"name": "Target", "rect": {"anchors": [1, 1, 1, 1], "at": [-100, -40]}}]})");
    const SceneObject& target = *canvas.find("Target");
    expectNear(target.position(), {100 + 9.6f - 1, 5.4f - 0.4f, 3});
    eye.setPosition({0, 0, -20});
    frame();
    expectNear(target.position(), {9.6f - 1, 5.4f - 0.4f, 3});
    canvas.get<Canvas>()->showOnTop();
    expectNear(target.position(), {1820, 1040, 0});
    canvas.get<Canvas>()->showThrough(eye.get<Camera>(), 30);
    EXPECT_NEAR(target.position().z, 10, 1e-3f);
}

TEST_F(CanvasTest, PressesMeetWhatIsSeenOnTop) {
    SceneObject& below = show(R"({"Canvas": {"order": 1}, "children": [
        {"name": "Button", "rect": {"size": [400, 400]}, "Image": {}},
        {"name": "Last", "rect": {"size": [100, 100]}, "Image": {"colour": "#00000000"}},
        {"name": "Label", "rect": {"size": [500, 500]}, "Image": {"takesPresses": false}}]})");
    const auto hit = [&](const glm::vec2& at) {
        const SceneObject* object = Presses::hit(scene, at).object;
        return object ? object->name() : "";
    };
    EXPECT_EQ(hit({960, 540}), "Last");  // even where it is transparent
    EXPECT_EQ(hit({1100, 540}), "Button");
    EXPECT_EQ(hit({1200, 540}), "");
    show(
        R"({"Canvas": {"order": 4}, "children": [{"name": "Dark", "rect": {"size": [9999, 9999]}, "Image": {}}]})");
    EXPECT_EQ(hit({1100, 540}), "Dark");
    // A control gets a canvas of its own, which lifts it above the dark panel for a while.
    auto& lifted = below.find("Button")->add<Canvas>();
    EXPECT_EQ(hit({1100, 540}), "Dark");
    lifted.setOwnSorting(true);
    lifted.setSorting("UIPopups", 0);
    EXPECT_EQ(hit({1100, 540}), "Button");
    lifted.remove();
    frame();
    EXPECT_EQ(hit({1100, 540}), "Dark");
}

TEST_F(CanvasTest, MasksTakePressesOnlyInside) {
    show(
        R"({"Canvas": {}, "children": [{"name": "Window", "rect": {"size": [200, 200]}, "RectMask": {}, "children": [
        {"name": "Long", "rect": {"size": [200, 900]}, "Image": {}}]}]})");
    EXPECT_NE(Presses::hit(scene, {960, 540}).object, nullptr);
    EXPECT_EQ(Presses::hit(scene, {960, 700}).object, nullptr);
}

}  // namespace
