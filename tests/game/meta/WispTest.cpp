#include "meta/WispAnimation.h"

#include "engine/scene/Stage.h"

#include <gtest/gtest.h>

namespace {

struct Wisps : testing::Test, Stage {
    WispAnimation& add() {
        SceneObject& object = scene.create("Wisp");
        auto& wisp = object.add<WispAnimation>();
        wisp.body = &object.addChild("Body");
        wisp.eyes = &object.addChild("Eyes");
        return wisp;
    }
};

TEST_F(Wisps, BlinkAfterTheirDelayAndLookAtOneAgain) {
    const WispAnimation& wisp = add();
    const auto open = [&] { return wisp.eyes->localScale().y; };
    wisp.eyes->setLocalScale({1, 2, 1});
    int blinks = 0;
    bool shut = false;
    for (int i = 0; i < 60 * 60; ++i) {
        frame();
        blinks += !shut && open() < 1;
        shut = open() < 1;
    }
    // The wisp blinks every 5.7 seconds, and for the first time at most ten seconds after the start.
    EXPECT_GE(blinks, 8);
    EXPECT_LE(blinks, 11);
    while (open() < 1) frame();
    EXPECT_LE(open(), 2);
}

TEST_F(Wisps, NeverBlinkBeforeTheirFirstDelay) {
    for (int i = 0; i < 20; ++i) add().blinkDelay = 7;
    for (int i = 0; i < 115; ++i) frame();
    for (const auto& wisp : scene.roots()) EXPECT_FLOAT_EQ(wisp->find("Eyes")->localScale().y, 1);
}

TEST_F(Wisps, BobOutOfStep) {
    const WispAnimation &one = add(), &other = add();
    float apart = 0;
    for (int i = 0; i < 300; ++i) {
        frame();
        EXPECT_LE(std::abs(one.body->localPosition().y), 0.0501f);
        apart = std::max(apart, std::abs(one.body->localPosition().y - other.body->localPosition().y));
    }
    EXPECT_GT(apart, 0);
}

}  // namespace
