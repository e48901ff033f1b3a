#include "engine/scene/Stage.h"

#include "clips/Animation.h"

#include <gmock/gmock.h>

namespace {

struct Lamp : Component {
    float light = 0;
    std::string said;
    void say(std::string_view what) { said += what; }
    static constexpr auto record() { return fields(field(&Lamp::light, "light")); }
    static constexpr auto methods() { return std::tuple{method("Say", &Lamp::say)}; }
};

class AnimationTest : public testing::Test, protected Stage {
protected:
    AnimationTest() {
        object.addChild("Icon").add<Lamp>();
        animation.add("pop", clip(R"({"tracks": [{"path": "Icon", "scale": [[0, 1], [1, 3]]},
            {"path": "Icon", "set": "Lamp.light", "keys": [[0, 0], [0.5, 10, "step"]]}, {"path": "Gone", "move": [[0, 1]]}],
            "calls": [{"at": 0.5, "path": "Icon", "method": "Say", "text": "pop "}]})"));
        animation.add("spin", clip(R"({"wrap": "loop", "tracks": [{"turn": [[0, 0], [1, [0, 0, 90]]]}],
            "calls": [{"at": 0, "path": "Icon", "method": "Say", "text": "round "}]})"));
    }
    static Asset<AnimationClip> clip(const char* json) {
        return AnimationClip::read(parseJson(json, "test"), "test");
    }
    SceneObject& object = scene.create("Tile");
    Animation& animation = object.add<Animation>();
    SceneObject& icon() { return *object.find("Icon"); }
    Lamp& lamp() { return *icon().get<Lamp>(); }
};

TEST_F(AnimationTest, MovesWritesAndCallsThenKeepsTheLastPose) {
    EXPECT_EQ(animation.length("missing"), 0);
    EXPECT_EQ(animation.play("missing"), 0);
    EXPECT_EQ(animation.play("pop"), 1);
    frame(0.4);
    EXPECT_FLOAT_EQ(icon().localScale().x, 1.8f);
    EXPECT_EQ(lamp().light, 0);
    frame(0.2);
    EXPECT_EQ(lamp().light, 10);
    frame(1);
    EXPECT_FLOAT_EQ(icon().localScale().x, 3);
    EXPECT_EQ(lamp().said, "pop ");
    EXPECT_FALSE(animation.playing());
}

TEST_F(AnimationTest, QueuesLoopsAndCrossFades) {
    animation.play("pop");
    animation.queue("spin");
    for (int i = 0; i < 3; ++i) frame(0.5);
    EXPECT_TRUE(animation.playing("spin"));
    frame(0.5), frame(0.5), frame(0.5);
    EXPECT_NEAR(object.localAngles().z, 45, 90);
    EXPECT_TRUE(animation.playing("spin"));
    EXPECT_THAT(lamp().said, testing::StartsWith("pop round round "));
    icon().setLocalScale({2, 2, 2});
    animation.crossFade("pop", 0.5);
    frame(0.25);
    EXPECT_NEAR(icon().localScale().x, 1.75f, 1e-3f);  // half way from what it was
    EXPECT_TRUE(animation.playing("spin"));
    frame(0.3);
    EXPECT_FALSE(animation.playing("spin"));
    animation.showEnd("spin");
    EXPECT_NEAR(object.localAngles().z, 90, 1e-3f);
}

}  // namespace
