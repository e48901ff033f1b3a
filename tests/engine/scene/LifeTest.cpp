// The rules of an object's life: when its components wake, start and end.

#include "Stage.h"
#include "support/ExpectLog.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all components and listeners of a test, so that the order of calls across objects can
// be compared as one list.
std::vector<std::string> story;

// A component that writes down which of its functions are called, with the name of its object.
struct Teller : Component {
    void wake() override { tell("wakes"); }
    void start() override { tell("starts"); }
    void enable() override { tell("on"); }
    void disable() override { tell("off"); }
    void destroy() override { tell("ends"); }
    void frame() override { tell("frame"); }
    // Reads the name at the time of the call, so a renamed copy tells its own name, such as
    // "Popup(Clone)".
    void tell(const char* what) const { story.push_back(object().name() + " " + what); }
};

class LifeTest : public testing::Test, protected Stage {
protected:
    // The story outlives a single test, so what an earlier one left in it must go first.
    LifeTest() { story.clear(); }
    Teller& teller(std::string name, SceneObject* parent = nullptr) {
        return scene.create(std::move(name), parent).add<Teller>();
    }
    // Hands over the story and leaves it empty, so each expectation sees only what happened since
    // the last call. Called without using the result, it drops the events of the setup.
    static std::vector<std::string> told() { return std::exchange(story, {}); }
};

TEST_F(LifeTest, WakesInsideTheCallAndStartsBeforeTheFirstFrame) {
    Teller& a = teller("a");
    EXPECT_THAT(told(), ElementsAre("a wakes", "a on"));
    frame();
    EXPECT_THAT(told(), ElementsAre("a starts", "a frame"));
    a.object().setActive(false);
    frame();
    a.object().setActive(true);
    frame();
    // The frame spent inactive adds nothing, and "starts" does not come again: switching on
    // repeats enable but not start.
    EXPECT_THAT(told(), ElementsAre("a off", "a on", "a frame"));
}

TEST_F(LifeTest, AnInactiveObjectDoesNotWakeAndADisabledComponentDoesNotStart) {
    SceneObject& parent = scene.create("parent");
    parent.setActive(false);
    Teller& child = teller("child", &parent);
    Teller& disabled = teller("disabled");
    disabled.setEnabled(false);
    // Drops what the disabled one told when it was added: it had already woken and gone on before
    // it was switched off. That is why it later tells only "on", while the child still has to
    // wake.
    told();
    frame();
    EXPECT_THAT(told(), IsEmpty());
    parent.setActive(true);
    disabled.setEnabled(true);
    EXPECT_THAT(told(), ElementsAre("child wakes", "child on", "disabled on"));
    child.object().destroy();
    scene.endFrame();
    EXPECT_THAT(told(), ElementsAre("child off", "child ends"));  // it ends without ever having started
}

TEST_F(LifeTest, CopiesWakeParentsFirstAndNeverWakeWhenInactive) {
    SceneObject& original = scene.create("Popup");
    // Switched off before anything is added, so neither the original nor its children tell
    // anything.
    original.setActive(false);
    original.add<Teller>();
    original.addChild("hidden").setActive(false);
    original.child(0)->add<Teller>();
    original.addChild("button").add<Teller>();
    SceneObject& copy = scene.instantiate(original);
    EXPECT_EQ(copy.name(), "Popup(Clone)");
    copy.setActive(true);
    // The child "hidden" is inactive itself, so switching on its parent does not wake it. Never
    // having woken, it tells nothing at the end either.
    EXPECT_THAT(told(), ElementsAre("Popup(Clone) wakes", "Popup(Clone) on", "button wakes", "button on"));
    copy.destroyNow();
    // The whole tree is switched off before the first of it ends, so a destroy function finds no
    // component of the tree still on.
    EXPECT_THAT(told(), ElementsAre("Popup(Clone) off", "button off", "Popup(Clone) ends", "button ends"));
}

TEST_F(LifeTest, WhatIsDestroyedLeavesAtOnceButStaysGoodUntilTheFrameEnds) {
    SceneObject& parent = scene.create("parent");
    parent.setLocalPosition({1, 0, 0});
    Teller& a = teller("a", &parent);
    a.object().setLocalPosition({2, 0, 0});
    const Ref<SceneObject> object = a.object();
    const Ref<Teller> component = a;
    told();
    object->destroy();
    // Asking again, or destroying the parent as well, must not make it end twice: the story below
    // has one "a off" and one "a ends".
    object->destroy();
    parent.destroy();
    EXPECT_EQ(parent.children().size(), 0u);
    EXPECT_EQ(scene.find("a"), nullptr);
    // The steps of Stage::frame are taken singly here, to look at the state between scene.frame
    // and scene.endFrame.
    clock.nextFrame(0.1);
    scene.frame();
    EXPECT_THAT(told(), IsEmpty());
    ASSERT_TRUE(object && component);
    // The local places still add up through the destroyed parent: 1 + 2 = 3.
    EXPECT_EQ(object->position().x, 3);
    scene.endFrame();
    EXPECT_THAT(told(), ElementsAre("a off", "a ends"));
    EXPECT_FALSE(object || component);
}

struct Popup : Component {
    Event<> clicked;
};

TEST_F(LifeTest, APopupMayBeDestroyedFromItsOwnClickAndLaterListenersStillRun) {
    const Ref<Popup> popup = scene.create("popup").add<Popup>();
    // The event is a member of the component that this listener destroys, so the call under way
    // must not depend on its owner still being there.
    popup->clicked.connect([&] { popup->object().destroyNow(); });
    popup->clicked.connect([&] { story.push_back("saved"); });
    popup->clicked();
    EXPECT_FALSE(popup);  // the reference is empty at once
    EXPECT_THAT(told(), ElementsAre("saved"));
}

struct Ender : Component {
    void frame() override {
        object().destroyNow();
        // The object has been destroyed by the line above, yet its name and its scene must stay
        // usable until this function returns.
        story.push_back("still safe in " + object().name());
        scene().create("next").add<Teller>();
    }
};

TEST_F(LifeTest, AFrameMayDestroyItsOwnTreeAtOnceAndMakeAnother) {
    scene.create("level").addChild("board").add<Ender>();
    Teller& behind = teller("behind");
    told();
    frame();
    // What is created during the frames wakes at once and also starts before this frame is over,
    // but its own first frame comes in the next round.
    EXPECT_THAT(told(), ElementsAre("behind starts", "still safe in board", "next wakes", "next on",
                            "behind frame", "next starts"))
        << "before it is drawn";
    behind.remove();
    EXPECT_EQ(scene.find("behind")->get<Teller>(), nullptr);
    frame();
    // After remove the component can no longer be found and gets no more frames, but "off" and
    // "ends" are told only at the end of the next frame.
    EXPECT_THAT(told(), ElementsAre("next frame", "behind off", "behind ends"));
}

struct Thrower : Component {
    void start() override { throw std::runtime_error("no level"); }
    void frame() override { story.push_back("went on"); }
};

TEST_F(LifeTest, ACallbackThatThrowsEndsAlone) {
    // Announced before the frame, since the message is logged while start is being called.
    expectLog("Thrower failed: no level");
    scene.create("x").add<Thrower>();
    frame();
    // The exception is caught around the one call, so the component stays in place and still gets
    // its frame.
    EXPECT_THAT(told(), ElementsAre("went on"));
}

struct Testator : Component {
    std::vector<Ref<SceneObject>> others;
    // Runs while the scene is itself clearing away objects, so destroyNow is called in the middle
    // of that work. The check is needed because one of the others may already be gone.
    ~Testator() override {
        for (const Ref<SceneObject>& other : others)
            if (other) other->destroyNow();
    }
};

TEST_F(LifeTest, ADestructorMayEndOtherObjects) {
    auto& first = scene.create("first").add<Testator>();
    for (const char* name : {"a", "b", "c"}) first.others.emplace_back(teller(name).object());
    told();
    first.object().destroy();
    frame();
    EXPECT_THAT(told(), testing::IsSupersetOf({"a ends", "b ends", "c ends"}));
    // What was ended during the first clearing may need another frame to be cleared away, so the
    // roots are counted after a second one.
    frame();
    EXPECT_TRUE(scene.roots().empty());
}

struct Leaver : Teller {
    Ref<SceneObject> other;
    void applicationPaused(bool) override {
        tell("pauses");
        if (other) other->destroyNow();
    }
};

TEST_F(LifeTest, WhoEndedDuringTheNewsOfAPauseHearsNothingOfIt) {
    auto& first = scene.create("first").add<Leaver>();
    // Only the first has someone to end; the second leaves its reference empty.
    first.other = scene.create("second").add<Leaver>().object();
    told();
    scene.tellPaused(true);
    EXPECT_THAT(told(), ElementsAre("first pauses", "second off", "second ends"));
}

TEST_F(LifeTest, TweensAndDelayedEndsGoWithTheirObject) {
    const Ref<SceneObject> a = scene.create("a");
    const Ref<SceneObject> b = scene.create("b");
    a->destroyAfter(0.5);
    b->destroyAfter(5);
    tweens.call(
        0.7, [] { story.push_back("never"); }, a.get());
    frame(0.4);
    EXPECT_TRUE(a);
    frame(0.1);
    EXPECT_FALSE(a);
    // The clock passes 0.7 here, but the tween belonged to a, which ended at 0.5, so its call is
    // dropped. The other object is due at 5 and lives on.
    frame(1);
    EXPECT_TRUE(b);
    EXPECT_THAT(told(), IsEmpty());
}

TEST_F(LifeTest, ClearingSparesWhatSurvivesAReload) {
    teller("keeper").object().surviveReload();
    teller("level");
    told();
    scene.clear();
    EXPECT_THAT(told(), ElementsAre("level off", "level ends"));
    EXPECT_NE(scene.find("keeper"), nullptr);
}

struct Stepper : Component {
    void fixedStep() override { ++steps; }
    int steps = 0;
};

TEST_F(LifeTest, FixedStepsCatchUpWithTheFrames) {
    const Stepper& stepper = scene.create("x").add<Stepper>();
    for (int i = 0; i < 10; ++i) frame(0.05);
    // Ten frames of 0.05 s make 0.5 s, which is 25 steps of 0.02 s; a frame may thus hold two or
    // three steps. Another 0.001 s does not fill a step.
    EXPECT_EQ(stepper.steps, 25);
    frame(0.001);
    EXPECT_EQ(stepper.steps, 25);
}

}  // namespace
