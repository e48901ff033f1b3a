/*
 * Plays tweens on one box and compares its place, size, angle or colour with the value each tween
 * should reach. The settings come as JSON, either one object or a list for several animations on
 * the same box. Time moves only through wait and frame, so a test can look before the start,
 * halfway and after the end. Animations play by themselves unless autoPlay is off, which leaves a
 * test time to change them first.
 */
#include "widgets/LTAnimation.h"
#include "engine/ui/Screen.h"
#include "popups/PopupComponents.h"
#include "ui/CanvasGroup.h"

#include <gmock/gmock.h>

namespace {

class LTAnimationTest : public testing::Test, protected Screen {
protected:
    LTAnimationTest() { addPopupComponents(types); }
    // An object of 100 x 100 at (10, 20) with this animation.
    SceneObject& animated(std::string_view settings) {
        return *show(R"({"Canvas": {}, "children": [{"name": "Box", "rect": {"at": [10, 20]}, "Image": {},
                     "LTAnimation": )" +
                     std::string(settings) + "}]}")
                    .find("Box");
    }
    void wait(Seconds time) {
        // The steps of 0.05 add up with small rounding errors. The margin of 0.001 keeps such a
        // remainder from adding one more frame.
        for (; time > 0.001; time -= 0.05) frame(0.05);
    }
};

TEST_F(LTAnimationTest, PlaysByItselfFromWhereTheObjectWoke) {
    SceneObject& box = animated(R"({"value": [0, 50, 0, 0]})");
    wait(0.5);
    // The value is added to the starting place: y goes from 20 to 70 and is near 45 halfway.
    EXPECT_NEAR(box.anchoredPosition().y, 45, 3);
    wait(1);
    EXPECT_EQ(box.anchoredPosition(), glm::vec2(10, 70));
    box.get<LTAnimation>()->rewind();
    EXPECT_EQ(box.anchoredPosition(), glm::vec2(10, 20));
}

TEST_F(LTAnimationTest, EachTypeEndsAtItsValue) {
    struct Case {
        const char* settings;
        std::function<float(const SceneObject&)> seen;
        float first, last;
    };
    const auto alpha = [](const SceneObject& box) { return box.get<Image>()->colour().a; };
    // Relative values are added to what the box has, so a scale of 1 plus 1 ends at 2. With
    // playFrom the tween runs the other way: alpha begins at 1 - 1 = 0 and ends at its own 1.
    for (const auto& [settings, seen, first, last] : {
             Case{R"({"animationType": "Scale", "value": [1, 1, 1, 0]})",
                 [](const SceneObject& box) { return box.localScale().x; }, 1, 2},
             Case{R"({"animationType": "Rotate", "value": [0, 0, 90, 0]})",
                 [](const SceneObject& box) { return box.localAngles().z; }, 0, 90},
             Case{R"({"animationType": "Size", "value": [300, 40, 0, 0], "flags": {"relative": false}})",
                 [](const SceneObject& box) { return box.size().x; }, 100, 300},
             Case{R"({"animationType": "Fade", "value": [0, 0, 0, 0], "flags": {"relative": false}})", alpha,
                 1, 0},
             Case{R"({"animationType": "Fade", "value": [0, 0, 0, -1], "flags": {"playFrom": true}})", alpha,
                 0, 1},
             Case{R"({"animationType": "Color", "value": [0, 1, 0, 1], "flags": {"relative": false}})",
                 [](const SceneObject& box) { return box.get<Image>()->colour().r; }, 1, 0},
             Case{R"({"animationType": "MoveCurve", "value": [500, 540, 0, 0], "flags": {"relative": false},
                      "path": [[0, 0, 0], [0, 1, 0.3], [0, 1, 0.7], [0, 0, 1]]})",
                 [](const SceneObject& box) { return box.position().x; }, 970, 500},
         }) {
        SceneObject& box = animated(settings);
        // A frame without time starts the tween but doesn't move it on, so the first value can be
        // seen.
        frame(0);
        EXPECT_NEAR(seen(box), first, 0.01) << settings;
        wait(1.1);
        EXPECT_NEAR(seen(box), last, 0.01) << settings;
    }
}

TEST_F(LTAnimationTest, ACurveBendsToTheSideOfItsWay) {
    SceneObject& box = animated(R"({"animationType": "MoveCurve", "value": [1970, 560, 0, 0],
        "flags": {"relative": false, "autoPlay": false}, "path": [[0, 0, 0], [0.5, 0, 0], [0.5, 0, 1], [0, 0, 1]]})");
    auto& animation = *box.get<LTAnimation>();
    // A path has its own space: z runs from 0 at the start to 1 at the target, and x points
    // sideways at the same scale. The way from (970, 560) to (1970, 560) is 1000 long, so one unit
    // of x is 1000 too, at a right angle to it.
    const glm::vec3 side = animation.L2W({1, 0, 0}) - box.position();
    EXPECT_NEAR(glm::length(side), 1000, 0.1);
    EXPECT_NEAR(side.x, 0, 0.1);
    EXPECT_LT(glm::distance(animation.W2L({1970, 560, 0}), glm::vec3(0, 0, 1)), 1e-3f);
    animation.play();
    wait(0.5);
    // Halfway along a cubic curve each of the two middle points weighs 3/8. Both lie 0.5 to the
    // side, which makes 0.375 of 1000. The test accepts either side.
    EXPECT_NEAR(std::abs(box.position().y - 560), 375, 20);
    // A way along the z axis has no side of its own, so the curve may bend in any direction.
    animation.value = {box.position() + glm::vec3(0, 0, 100), 0};
    EXPECT_NEAR(glm::distance(animation.L2W({1, 0, 0}), box.position()), 100, 0.1);
}

TEST_F(LTAnimationTest, IdsMayNameSeveral) {
    SceneObject& box = animated(R"([{"id": "in1"}, {"id": "inAA"}, {"id": "out1"}, {"id": "x.n"}])");
    const auto playedBy = [&](std::string_view id) {
        std::string played;
        // Rewinding clears the tween ids, so afterwards only the animations that LTPlayById has
        // started have one.
        for (LTAnimation* each : box.getAllBelow<LTAnimation>()) each->rewind();
        box.get<LTAnimation>()->LTPlayById(id);
        for (LTAnimation* each : box.getAllBelow<LTAnimation>())
            if (each->tweenUniqueId() != LTAnimation::UNKNOWN_ID) played += each->id + " ";
        return played;
    };
    EXPECT_EQ(playedBy("in*"), "in1 inAA ");
    EXPECT_EQ(playedBy("*1"), "in1 out1 ");
    EXPECT_EQ(playedBy("*"), "in1 inAA out1 x.n ");
    EXPECT_EQ(playedBy("in1"), "in1 ");
    // Without a star the whole id must match. The question mark below is no wildcard either.
    EXPECT_EQ(playedBy("in"), "");
    EXPECT_EQ(playedBy("x?n"), "");
}

TEST_F(LTAnimationTest, ReportsItsEndAndMayLoseItsObjectThere) {
    SceneObject& box = animated(R"({"value": [0, 50, 0, 0], "delay": 2, "createDelayed": true,
        "flags": {"haveOnStart": true, "haveOnComplete": true}})");
    auto& animation = *box.get<LTAnimation>();
    std::vector<std::string> heard;
    animation.onStart.connect([&] { heard.emplace_back("start"); });
    animation.onComplete.connect([&] {
        heard.emplace_back("end");
        // The object goes away while its own animation is still reporting. The entry is written
        // first, and after this neither box nor animation may be used, so the last check reads
        // only the list.
        box.destroyNow();
    });
    wait(1.9);
    // With createDelayed there is no tween until the delay of 2 seconds is over. At 2.1 seconds it
    // has started, and its delay reads 0.
    EXPECT_EQ(animation.tweenUniqueId(), LTAnimation::UNKNOWN_ID);
    wait(0.2);
    EXPECT_THAT(heard, testing::ElementsAre("start"));
    EXPECT_EQ(animation.delay, 0);
    wait(1.1);
    EXPECT_THAT(heard, testing::ElementsAre("start", "end"));
}

TEST_F(LTAnimationTest, AMissingTargetHasAFallback) {
    SceneObject& box = animated(R"({"targetName": "Nowhere", "delay": 0,
        "flags": {"relative": false, "useNamedTarget": true, "autoPlay": false}})");
    auto& animation = *box.get<LTAnimation>();
    // The name leads to no object, so this function supplies the target. It has to be set before
    // play, which is why the animation doesn't start by itself.
    animation.ObjectMissingFunc = [](bool) { return glm::vec3(7, 8, 0); };
    animation.play();
    wait(1.1);
    EXPECT_EQ(box.anchoredPosition(), glm::vec2(7, 8));
}

}  // namespace
