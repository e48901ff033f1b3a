#include "game/GameStage.h"
#include "meta/CameraHandler.h"
#include "meta/MetaGame.h"
#include "render/Coarse.h"
#include "render/Seen.h"
#include "render/SpriteRenderer.h"
#include "time/Worker.h"

#include <gtest/gtest.h>

#include <set>

namespace {

constexpr glm::vec3 oneEnd(28, 0, -11), otherEnd(25, 0, 32);  // of the land

// Pictures come late, as on a real screen.
class FarPicturesTest : public testing::Test {
protected:
    FarPicturesTest() { stage.engine.worker.neverHoldUp(); }
    ~FarPicturesTest() override { everyFrameIsSeen = false; }

    enum State { whole, coarse, missing };
    std::set<State> seen() {
        std::set<State> seen;
        const glm::mat4 toScreen = stage.island().camera()->object().get<Camera>()->worldToClip();
        for (const SpriteRenderer* thing :
            stage.island().Root()->getAllBelow<SpriteRenderer>(SceneObject::Which::activeOnly)) {
            const Bounds at = thing->bounds().placed(toScreen);  // the screen is -1 .. 1
            if (!thing->sprite() || std::max(at.min.x, at.min.y) > 1 || std::min(at.max.x, at.max.y) < -1)
                continue;
            Texture& picture = *thing->sprite()->texture();
            seen.insert(picture.id() ? whole : Coarse::standInFor(picture) ? coarse : missing);
        }
        return seen;
    }
    void lookAt(const glm::vec3& place) {
        stage.island().camera()->JumpToTarget(place);
        stage.driver.wait(Driver::frame);
    }
    void waitUntilSomeRest() {
        const auto rests = [](const SpriteRenderer* thing) {
            return thing->sprite() && Coarse::standInFor(*thing->sprite()->texture());
        };
        const auto things = stage.island().Root()->getAllBelow<SpriteRenderer>();
        stage.driver.waitFor(
            "resting pictures", [&] { return std::ranges::count_if(things, rests) > 20; }, 60);
        stage.driver.wait(5);
    }

    const bool looks = everyFrameIsSeen = true;  // from the beginning, else what is not drawn yet isn't read
    GameStage stage{{.screen = {.width = 480, .height = 270}, .wholeIsland = true}};
};

TEST_F(FarPicturesTest, AreCoarseForAMomentWhereverTheViewerJumps) {
    lookAt(oneEnd);
    waitUntilSomeRest();
    lookAt(otherEnd);
    EXPECT_EQ(seen(), (std::set{whole, coarse}));
    stage.driver.waitFor("all of them", [&] { return seen() == std::set{whole}; });
    waitUntilSomeRest();
    EXPECT_EQ(seen(), std::set{whole});
}

TEST_F(FarPicturesTest, AreThereBeforeTheViewerHasScrolledToThem) {
    stage.driver.keepTime();
    lookAt(oneEnd);
    waitUntilSomeRest();
    int frames = 0, incomplete = 0;
    stage.engine.scene.BeforeDrawing.connect([&] { ++frames, incomplete += seen() != std::set{whole}; });
    for (int way = 0; way < 6; ++way) stage.driver.drag({60, 130}, {440, 130});  // over all of it
    EXPECT_GT(frames, 100);
    EXPECT_EQ(incomplete, 0);
}

}  // namespace
