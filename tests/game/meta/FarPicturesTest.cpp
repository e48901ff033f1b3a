#include "game/GameStage.h"

#include "meta/MetaGame.h"
#include "render/SpriteRenderer.h"

#include <gtest/gtest.h>

#include <set>

namespace {

class FarPicturesTest : public testing::Test, protected GameStage {
protected:
    FarPicturesTest() : GameStage({.screen = {.width = 480, .height = 270}, .wholeIsland = true}) {
        island().DisableIdleAnimation();
    }
    std::set<const Texture*> resting() {
        std::set<const Texture*> found;
        for (const SpriteRenderer* thing : island().Root()->getAllBelow<SpriteRenderer>())
            if (const Sprite* sprite = thing->sprite().get())
                if (const Texture* picture = sprite->texture().get(); picture && picture->rests())
                    found.insert(picture);
        return found;
    }
};

TEST_F(FarPicturesTest, RestUntilSomebodyComesNear) {
    const glm::vec3 here = island().camera()->GetCameraPosition();
    driver.wait(5);
    const std::set<const Texture*> far = resting();
    ASSERT_FALSE(far.empty());

    for (float way = 0; way <= 1; way += 0.1f) {  // from one end to the other, in jumps
        island().camera()->JumpToTarget(glm::mix(glm::vec3(45, 0, -25), glm::vec3(-25, 0, 45), way));
        driver.wait(0.1);
        for (const SpriteRenderer* thing : island().Root()->getAllBelow<SpriteRenderer>()) {
            const Sprite* sprite = thing->sprite().get();
            const Camera* camera = island().camera()->object().get<Camera>();
            if (sprite && sprite->texture() && camera->sees(thing->bounds()))
                EXPECT_FALSE(sprite->texture()->rests()) << thing->object().name();
        }
    }
    island().camera()->JumpToTarget(here);
    driver.wait(5);
    EXPECT_EQ(resting(), far);
}

}  // namespace
