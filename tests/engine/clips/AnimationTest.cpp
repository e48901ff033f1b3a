#include "clips/Animation.h"

#include "engine/scene/Stage.h"
#include "render/SpriteRenderer.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

// Writes down what clips call.
struct Diary : Component {
    std::vector<std::string> lines;
    std::function<void()> then;
    void note(std::string_view text) {
        lines.emplace_back(text);
        if (then) then();
    }
    static constexpr auto methods() { return std::tuple{method("Note", &Diary::note)}; }
};

class AnimationTest : public testing::Test, protected Stage {
protected:
    AnimationTest() : chest(scene.create("Chest")) {
        lid = chest.addChild("Lid");
        animation = chest.add<Animation>();
        diary = chest.add<Diary>();
        animation->add(
            "Open", clip(R"({"length": 1, "tracks": {"Lid": {"turn.z": [[0, 0], [0.5, 90, "linear"]]}},
            "calls": [{"at": 0, "method": "Note", "text": "creak"}, {"at": 1, "method": "Note", "text": "bang"}]})"));
        animation->add(
            "Sway", clip(R"({"wrap": "loop", "tracks": {".": {"at": [[0, 0], [1, [10, 0], "linear"]]}},
            "calls": [{"at": 0.5, "method": "Note", "text": "sway"}]})"));
    }
    static Asset<AnimationClip> clip(std::string_view text) {
        return AnimationClip::read(parseJson(text, "clip"), "clip");
    }
    [[nodiscard]] float turned() const { return lid->localAngles().z; }
    [[nodiscard]] float x() const { return chest.localPosition().x; }

    SceneObject& chest;
    Ref<SceneObject> lid;
    Ref<Animation> animation;
    Ref<Diary> diary;
};

TEST_F(AnimationTest, PosesAtOnceThenMovesWithTheFramesAndKeepsItsLastPose) {
    lid->setLocalAngles({0, 0, 45});
    EXPECT_EQ(animation->play("Open"), 1);
    EXPECT_NEAR(turned(), 0, 1e-3);
    EXPECT_TRUE(diary->lines.empty());  // `play` itself calls no handlers
    for (const float angle : {45.f, 90.f, 90.f, 90.f}) {
        frame(0.25);
        EXPECT_NEAR(turned(), angle, 1e-3);
    }
    EXPECT_FALSE(animation->playing());
    EXPECT_THAT(diary->lines, ElementsAre("creak", "bang"));
    animation->play("Sway");  // this clip moves another property
    frame(0.25);
    EXPECT_NEAR(turned(), 90, 1e-3);
    EXPECT_FLOAT_EQ(x(), 2.5);
}

TEST_F(AnimationTest, WhatIsMissingHasNoLengthAndLeavesThePlayingOneAlone) {
    animation->play("Sway");
    EXPECT_EQ(animation->play("Dance"), 0);
    EXPECT_EQ(animation->length("Dance"), 0);
    EXPECT_TRUE(animation->playing("Sway"));
    EXPECT_EQ(animation->nameAt(0), "Open");
    EXPECT_EQ(animation->nameAt(7), "");
    const Asset<AnimationClip> lent = clip(R"({"length": 2})");
    animation->add("Lent", lent);
    animation->play("Lent");
    lent->unload();
    frame();
    EXPECT_FALSE(animation->has("Lent"));
    EXPECT_FALSE(animation->playing());
}

TEST_F(AnimationTest, ALoopGoesRoundAtItsSpeedAndEndsItsRoundWhenToldToStopLooping) {
    animation->play("Sway");
    animation->setSpeed("Sway", 3);
    for (const float at : {7.5f, 5.f}) {
        frame(0.25);
        EXPECT_NEAR(x(), at, 1e-4);
    }
    EXPECT_THAT(diary->lines, ElementsAre("sway"));
    animation->setWrap("Sway", ClipWrap::once);
    frame(0.25);
    EXPECT_FLOAT_EQ(x(), 10);
    EXPECT_FALSE(animation->playing());
}

TEST_F(AnimationTest, WhatWaitsBeginsWithTheTimeThatWasLeft) {
    animation->play("Open");
    animation->queue("Sway");
    frame(1.25);
    EXPECT_TRUE(animation->playing("Sway"));
    EXPECT_FLOAT_EQ(x(), 2.5);
}

TEST_F(AnimationTest, FadesFromThePoseThatIsThereTheShortWayRound) {
    lid->setLocalAngles({0, 0, 350});
    animation->add("Rest", clip(R"({"tracks": {"Lid": {"turn.z": [[0, 30], [9, 30]]}}})"));
    animation->crossFade("Rest", 1);
    EXPECT_NEAR(turned(), -10, 1e-3);
    for (const float angle : {10.f, 30.f}) {
        frame(0.5);
        EXPECT_NEAR(turned(), angle, 1e-3);
    }
}

TEST_F(AnimationTest, TurningAboutOneAxisKeepsHowOthersHaveTurnedItMeanwhile) {
    animation->play("Open");
    frame(0.25);
    lid->setLocalAngles({30, 0, 0});
    frame(0.25);
    EXPECT_NEAR(lid->localAngles().x, 30, 1e-3);
    EXPECT_NEAR(turned(), 90, 1e-3);
}

TEST_F(AnimationTest, ShowsItsEndAtOnceAndRewindsToItsBeginning) {
    animation->showEnd("Open");
    EXPECT_NEAR(turned(), 90, 1e-3);
    EXPECT_FALSE(animation->playing());
    animation->rewind();
    EXPECT_NEAR(turned(), 0, 1e-3);
}

TEST_F(AnimationTest, GoesOnWhereAnotherOneIsInTheSameClip) {
    animation->play("Sway");
    frame(0.25);
    SceneObject& painted = scene.create("Painted");
    auto& its = painted.add<Animation>();
    its.add("Sway", animation->clip("Sway"));
    its.goOnAs(*animation);  // nothing changes, since `animation` stands still
    EXPECT_FLOAT_EQ(painted.localPosition().x, 0);
    its.play("Sway");
    its.goOnAs(*animation);
    EXPECT_FLOAT_EQ(painted.localPosition().x, 2.5);
}

TEST_F(AnimationTest, SwingsBackWhereItIsToldTo) {
    animation->setWrap("Sway", ClipWrap::pingPong);
    animation->play("Sway");
    for (const float at : {7.5f, 5.f, 2.5f, 10.f}) {
        frame(0.75);
        EXPECT_NEAR(x(), at, 1e-4);
    }
}

TEST_F(AnimationTest, ACallMayPlayAnotherClipOrDestroyTheObject) {
    animation->play("Open");
    diary->then = [&] {
        diary->then = nullptr;
        animation->play("Sway");
    };
    frame(2);
    EXPECT_TRUE(animation->playing("Sway"));
    EXPECT_THAT(diary->lines, ElementsAre("creak"));  // the bang is left out, since the clip was replaced
    EXPECT_EQ(x(), 0);
    diary->then = [&] { chest.destroy(); };
    frame(2);
    EXPECT_FALSE(animation);
}

TEST_F(AnimationTest, MovesMembersOfComponentsAndValuesForShaders) {
    auto& picture = chest.add<SpriteRenderer>();
    animation->add("Fade", clip(R"({"tracks": {".": {
        "SpriteRenderer.colour": [[0, "#ffffff"], [1, "#ff000000", "linear"]],
        "SpriteRenderer.order": [[0, 1], [1, 2]],
        "SpriteRenderer.values._Hint": [[0, 0], [1, 4, "linear"]]},
      "Lid": {"active": [[0, true], [0.5, false]]}}})"));
    animation->play("Fade");
    frame(0.25);
    EXPECT_EQ(picture.colour(), (Colour{1, 0.75f, 0.75f, 0.75f}));
    EXPECT_EQ(picture.order(), 1);
    EXPECT_EQ(picture.values().number("_Hint"), 1);
    EXPECT_TRUE(lid->active());
    frame(0.25);
    EXPECT_FALSE(lid->active());
    EXPECT_TRUE(animation->looseEnds().empty());
    animation->add("Wrong", clip(R"({"tracks": {"Lid": {"size": [[0, 1]]}, "Key": {"at": [[0, 1]]}}})"));
    EXPECT_THAT(animation->looseEnds(),
        ElementsAre(testing::HasSubstr("moves 'size' of 'Lid'"), testing::HasSubstr("moves 'Key'")));
}

TEST_F(AnimationTest, TemplatesHoldClipsInTheirOrderAndPlayTheFirstWhenSwitchedOn) {
    ComponentTypes types;
    types.add<Animation>();
    const auto made = Template::read(parseJson(R"({"Animation": {"clips": {
        "Idle": {"wrap": "loop", "tracks": {".": {"at.x": [[0, 1], [1, 2]]}}}, "Away": {"length": 3}}}})",
                                         "Snail"),
        "Snail", types, nullptr);
    EXPECT_EQ(made->get<Animation>()->length("Away"), 3);
    SceneObject& copy = scene.instantiate(*made);
    auto& snail = *copy.get<Animation>();
    EXPECT_EQ(snail.nameAt(1), "Away");
    EXPECT_TRUE(snail.playing("Idle"));
    EXPECT_EQ(copy.localPosition().x, 1);
    copy.setActive(false);
    EXPECT_FALSE(snail.playing());
    snail.play("Away");  // the clip is asked for while the snail can't be seen
    copy.setActive(true);
    EXPECT_TRUE(snail.playing("Away"));
}

TEST(AnimationClip, MessagesNameThePlace) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"tracks": {"Lid": {"at": [[0, 1], [1]]}}})", "clip: tracks.Lid.at[1] is [1], where a key"},
        {R"({"tracks": {"Lid": {"at": [[1, 1], [0, 1]]}}})", "clip: tracks.Lid.at[1] comes before its time"},
        {R"({"tracks": {"Lid": {"at": [[0, 1, "slowly"]]}}})", "at[0][2] is \"slowly\", where a known name"},
        {R"({"trakcs": {}})", "clip has no member 'trakcs'"},
    };
    for (const auto& [text, message] : cases) try {
            AnimationClip::read(parseJson(text, "clip"), "clip");
            ADD_FAILURE() << text;
        } catch (const DataError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(message));
        }
}

}  // namespace
