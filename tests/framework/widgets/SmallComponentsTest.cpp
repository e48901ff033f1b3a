#include "widgets/SmallComponents.h"
#include "device/Device.h"
#include "engine/ui/Screen.h"
#include "popups/PopupComponents.h"
#include "ui/Image.h"
#include "ui/ScrollView.h"
#include "ui/Text.h"
#include "widgets/ClickButton.h"
#include "widgets/Flights.h"
#include "widgets/ProgressBars.h"
#include "widgets/ScreenFitting.h"

#include <gtest/gtest.h>

namespace {

class SmallComponentsTest : public testing::Test, protected Screen {
protected:
    SmallComponentsTest() { addPopupComponents(types); }
    void wait(Seconds time) {
        for (; time > 1e-6; time -= 0.01) frame(0.01);
    }
};

TEST_F(SmallComponentsTest, AButtonIsAwakeAfterAWhileAndAnObjectGoesAfterAWhile) {
    SceneObject& root = show(R"({"Canvas": {}, "children": [
        {"name": "Button", "rect": {}, "Image": {}, "ClickButton": {}, "DelayedButtonActive": {"delayedTime": 0.5}},
        {"name": "Brief", "DelayedSelfDestroyedObject": {"DestroyDelay": 1}}]})");
    const auto& button = *root.find<ClickButton>("Button");
    frame(0.25);
    EXPECT_FALSE(button.interactable());
    frame(0.25);
    EXPECT_TRUE(button.interactable());
    frame(0.5);
    EXPECT_TRUE(root.find("Brief"));
    frame(0.5);
    EXPECT_FALSE(root.find("Brief"));
}

TEST_F(SmallComponentsTest, AScrolledListThatBecomesShortShowsWhatIsLeft) {
    SceneObject& root = show(R"({"Canvas": {}, "children": [
        {"name": "List", "rect": {"size": [400, 300]}, "ScrollView": {"content": "Rows", "horizontal": false}, "ScrollContentController": {},
         "children": [{"name": "Rows", "rect": {"anchors": [0, 1, 1, 1], "pivot": [0.5, 1], "size": [0, 2000]}}]}]})");
    auto& view = *root.find<ScrollView>("List");
    SceneObject& rows = *view.content();
    wait(0.05);
    view.setNormalisedPosition({0, 0});
    wait(0.05);
    EXPECT_GT(rows.anchoredPosition().y, 1600);
    rows.setSizeDelta({0, 200});
    wait(0.05);
    EXPECT_NEAR(rows.anchoredPosition().y, 0, 0.01f);
    EXPECT_FALSE(view.enabled());
}

TEST_F(SmallComponentsTest, ACoinFliesToItsCounterWhichBounces) {
    SceneObject& root = show(R"({"Canvas": {}, "children": [
        {"name": "Counter", "rect": {"at": [400, 300]}, "UI_Bounce": {}},
        {"name": "Middle", "rect": {"at": [0, 300]}},
        {"name": "Coin", "rect": {"at": [0, 0]}, "scale": 0.5, "Image": {},
         "UI_CoinFlyToTarget": {"flyToTarget": "../Counter", "flyCurve_MidPoint": "../Middle"}}]})");
    const SceneObject& counter = *root.find("Counter");
    const Ref<SceneObject> coin = root.find("Coin");
    wait(0.1 + 0.8);  // the delay, the first half of the flight, and a few frames
    EXPECT_NEAR(coin->position().y, root.find("Middle")->position().y, 1);
    wait(0.78);
    EXPECT_EQ(counter.localScale().x, 1);
    wait(0.1);
    EXPECT_GT(counter.localScale().x, 1);
    EXPECT_TRUE(coin);
    wait(0.3);
    EXPECT_FALSE(coin);
    EXPECT_EQ(counter.localScale().x, 1);
}

TEST_F(SmallComponentsTest, WhatAStarFliesToGivesAStartAndTheStarIsSeenNoMore) {
    SceneObject& root = show(R"({"Canvas": {}, "children": [
        {"name": "Button", "rect": {"at": [400, 300]}, "UI_Bounce": {}, "children": [{"name": "Place", "rect": {}}]},
        {"name": "Star", "rect": {}, "Image": {}, "FlightArrival": {},
         "LTAnimation": {"animationType": "MoveCurve", "duration": 0.5, "target": "../Button/Place", "path": [[0, 0, 0], [0, 0, 0.3], [0, 0, 0.7], [0, 0, 1]],
             "flags": {"useTarget": true, "relative": false, "haveOnComplete": true}, "onComplete": [{"target": ".", "method": "Arrive"}]}}]})");
    const SceneObject& button = *root.find("Button");
    wait(0.45);
    EXPECT_EQ(button.localScale().x, 1);
    wait(0.1);
    EXPECT_GT(button.localScale().x, 1);
    EXPECT_FALSE(root.find<Image>("Star")->visible());
    wait(0.2);
    EXPECT_EQ(button.localScale().x, 1);
}

TEST_F(SmallComponentsTest, ABarFillsWhileItCounts) {
    SceneObject& root = show(R"({"Canvas": {}, "children": [
        {"name": "Bar", "rect": {}, "Image": {"fill": "right"}, "ProgressBarAnimation": {"m_currentValueText": "../Text"}},
        {"name": "Text", "rect": {}, "Text": {}}]})");
    auto& bar = *root.find<ProgressBarAnimation>("Bar");
    const auto& fill = *root.find<Image>("Bar");
    const auto& text = *root.find<Text>("Text");
    int finished = 0;
    bar.OnProgressAnimFinished.connect([&] { ++finished; });
    bar.StartAnimation(0);
    wait(0.1);
    EXPECT_EQ(text.text(), "");
    bar.StartAnimation(20);
    wait(2);
    bar.StartAnimation(30);  // begins anew
    wait(2);
    EXPECT_NEAR(fill.fillAmount(), 0.6f, 0.02f);
    EXPECT_EQ(finished, 0);
    wait(2.1);
    EXPECT_EQ(fill.fillAmount(), 1);
    EXPECT_EQ(text.text(), "30");
    EXPECT_EQ(finished, 1);
}

TEST_F(SmallComponentsTest, RectanglesFollowTheShapeOfTheScreen) {
    auto& screen = scene.shared<ShownScreen>();
    screen = {1080, 2340, {0, 100, 1080, 2100}, ScreenOrientation::LandscapeRight};
    SceneObject& root = show(R"({"Canvas": {}, "children": [
        {"name": "Safe", "rect": {}, "SafeAreaPanel": {}},
        {"name": "Backdrop", "rect": {}, "CustomRatioController": {}}, {"name": "Aside", "rect": {}}]})");
    SceneObject& aside = *root.find("Aside");
    aside.add<UIOrientationOffset>().SetOrientationOffsetData({0, 50}, ScreenOrientation::LandscapeRight);
    frame();
    const Anchors safe = root.find("Safe")->anchors();
    EXPECT_NEAR(safe.min.y, 0.0427f, 1e-4f);
    EXPECT_NEAR(safe.max.y, 0.9402f, 1e-4f);
    EXPECT_NEAR(root.find("Backdrop")->sizeDelta().y, 1733, 1);
    EXPECT_EQ(aside.anchoredPosition().y, 50);
    aside.setAnchoredPosition({0, 70});
    screen = {1920, 1080, {0, 0, 1920, 1080}, ScreenOrientation::LandscapeLeft};
    frame();
    EXPECT_EQ(root.find("Safe")->anchors().min.y, 0);
    EXPECT_EQ(aside.anchoredPosition().y, 20);
}

}  // namespace
