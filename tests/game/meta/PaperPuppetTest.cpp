#include "GameStage.h"

#include "content/CanvasSetup.h"
#include "meta/MetaCharacterController.h"
#include "meta/MetaGame.h"
#include "meta/PaperPuppet.h"
#include "scene/Scene.h"

#include <gtest/gtest.h>

// Otto is made of paper, and looks thin from the side. When he turns from his front to his back, he must be
// thin only once.
TEST(PaperPuppet, WhoTurnsRoundIsThinOnlyOnce) {
    constexpr int frames = 60, turning = 18;
    GameStage stage({.wholeIsland = true});
    SceneObject& otto = stage.island().people().GetOrCreateCharacter("Otto")->object();
    const SceneObject& puppet = *otto.get<PaperPuppet>()->puppet;
    const float viewer = stage.engine.scene.find(MAIN_CAMERA_NAME)->angles().y;
    int turns = 0;
    for (int frame = -frames; frame < frames; ++frame) {
        otto.setAngles({0, viewer + 135 + 10 * static_cast<float>(std::clamp(frame, 0, turning)), 0});
        stage.engine.frame(1.0 / frames);
        if (frame >= 0) turns += std::abs(puppet.localScale().x) < 0.01f;
    }
    EXPECT_EQ(turns, 1);
}
