#include "game/GameStage.h"
#include "meta/MetaGame.h"
#include "render/SpriteRenderer.h"
#include "time/Worker.h"

#include <gtest/gtest.h>

#include <set>

namespace {

std::set<std::uint32_t> picturesOnCard(const SceneObject& island) {
    std::set<std::uint32_t> versions;
    for (const SpriteRenderer* thing : island.getAllBelow<SpriteRenderer>())
        if (thing->sprite() && thing->sprite()->texture())
            versions.insert(thing->sprite()->texture()->version());
    return versions;
}

}  // namespace

// Where pictures come late, as on a real screen: a jump lands among things that are all there.
TEST(FarPictures, RestUntilTheViewerIsBack) {
    GameStage stage({.screen = {.width = 480, .height = 270}, .wholeIsland = true});
    stage.driver.wait(1);
    stage.engine.worker->neverHoldUp();
    stage.engine.clock.setTimeScale(0);  // nothing moves
    const auto pictureAfterJump = [&](const glm::vec3& place) {
        stage.island().camera()->JumpToTarget(place);
        stage.engine.frame(Driver::frame);
        return stage.engine.picture().rgba;
    };
    constexpr glm::vec3 oneEnd(45, 0, -25), otherEnd(-25, 0, 45);

    pictureAfterJump(oneEnd);
    stage.driver.wait(1);
    const Bytes before = pictureAfterJump(oneEnd);
    const std::set<std::uint32_t> there = picturesOnCard(*stage.island().Root());

    pictureAfterJump(otherEnd);
    stage.driver.wait(2);
    EXPECT_TRUE(pictureAfterJump(oneEnd) == before);
    EXPECT_NE(picturesOnCard(*stage.island().Root()), there) << "none has rested";
}
