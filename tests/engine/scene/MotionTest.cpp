/*
 * Orders movements of objects and turns the clock by hand to look at them halfway and at their
 * end. The movements run as tweens of the stage, so they advance only with its frames. Halfway
 * values show where a movement took its start from and which way round it went.
 */
#include "Stage.h"

#include "scene/Motion.h"

#include <gtest/gtest.h>

namespace {

class MotionTest : public testing::Test, protected Stage {};

TEST_F(MotionTest, OutAndBackMayBeAskedForTogether) {
    const Ref<SceneObject> coin = scene.create("coin");
    bool arrived = false;
    moveTo(*coin, {10, 0, 0}, {.over = 1});
    moveTo(*coin, {0, 0, 4}, {.over = 1, .after = 1, .onEnd = [&] { arrived = true; }});
    coin->setPosition({2, 0, 0});  // the coin gets its place only after its flight was ordered
    EXPECT_TRUE(tweens.anyOf(*coin));
    frame(0.5);
    // Halfway from 2 to 10. Had the start been read when the flight was ordered, this would be 5.
    EXPECT_FLOAT_EQ(coin->position().x, 6);
    frame(0.5);
    frame(0.5);
    EXPECT_FLOAT_EQ(coin->position().x, 5);
    frame(0.5);
    EXPECT_EQ(coin->position(), glm::vec3(0, 0, 4));
    EXPECT_TRUE(arrived);
}

TEST_F(MotionTest, CurvesPassTheirPointsAndAnglesGoRoundAsWritten) {
    SceneObject& leaf = scene.create("leaf");
    // The outer points only shape the curve: the path runs from the second point to the third.
    moveAlong(leaf, {glm::vec3(0), {1, 0, 0}, {3, 2, 0}, {9, 9, 0}}, {.over = 1});
    turnTo(leaf, {0, 0, 720}, {.over = 1});
    frame(0.001);
    EXPECT_NEAR(leaf.position().x, 1, 0.01);
    frame(0.124);
    // At 0.125 s, an eighth of two full turns: 720 / 8 = 90.
    EXPECT_NEAR(leaf.angles().z, 90, 0.5);
    frame(0.9);
    EXPECT_EQ(leaf.position(), glm::vec3(3, 2, 0));
}

TEST_F(MotionTest, TurnsTheWayThatIsMeant) {
    SceneObject& rocket = scene.create("rocket");
    struct Case {
        float from, to, half;
    };
    for (const auto& [from, to, half] : {Case{15, -15, 0}, Case{170, -170, 180}, Case{180, 270, 225},
             Case{0, 360, 180}, Case{270, 360, 315}, Case{0, 720, 360}, Case{0, -360, -180}}) {
        rocket.setLocalAngles({0, 0, from});
        turnTo(rocket, {0, 0, to}, {.over = 1});
        frame(0.5);
        // Compares angles up to full turns, so -180 equals 180. From 170 to -170 the short way
        // passes 180, while 0 to 360 is a whole turn.
        EXPECT_NEAR(std::remainder(rocket.localAngles().z - half, 360), 0, 1e-2) << from << " to " << to;
        frame(0.5);
    }
}

TEST_F(MotionTest, EndsWithItsObject) {
    SceneObject& popup = scene.create("popup");
    popup.makeRectangle();
    resizeTo(popup, {300, 200}, {.over = 1});
    scaleTo(popup, {2, 2, 2}, {.over = 1, .onEnd = [] { ADD_FAILURE(); }});
    frame(0.5);
    // Halfway to 300 by 200 from the 100 by 100 of a new rectangle.
    EXPECT_EQ(popup.size(), glm::vec2(200, 150));
    popup.destroyNow();
    frame(1);
    EXPECT_EQ(tweens.count(), 0u);
}

}  // namespace
