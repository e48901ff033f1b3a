// Phones may take the graphics context from a game in the background. When the player comes back, he finds
// what he has left.

#include "support/LostContext.h"
#include "GameStage.h"

#include "packs/Picture.h"

#include <gtest/gtest.h>

#include <numeric>

namespace {

// The mean difference of two pictures' points, from 0 to 255.
double difference(const Picture& a, const Picture& b) {
    EXPECT_EQ(a.rgba.size(), b.rgba.size());
    return std::transform_reduce(a.rgba.begin(), a.rgba.end(), b.rgba.begin(), 0., std::plus(),
               [](int one, int other) { return std::abs(one - other); }) /
           static_cast<double>(a.rgba.size());
}

TEST(LostContext, EverythingIsDrawnAgain) {
    GameStage stage({.firstScreen = true});
    const auto lost = [&] {
        const Picture before = stage.engine.picture();
        loseContext(stage.engine.window);
        return difference(before, stage.engine.picture());
    };
    stage.driver.wait(1);
    EXPECT_LT(lost(), 1) << "letters may be drawn a little more exactly";
    stage.press("ButtonPlay");
    stage.driver.wait(1);
    EXPECT_LT(lost(), 1);
    stage.press("ButtonSettings");
    stage.driver.wait(1);
    EXPECT_LT(lost(), 2) << "the still picture behind it is a later one";
    stage.press("Settings(Clone)/Panel/CloseButton");
    stage.game().SwitchToLevel({}, {}, LevelReason::User, nullptr, CoreGameType::Regular);
    stage.driver.wait(5);
    EXPECT_LT(lost(), 1);
}

}  // namespace
