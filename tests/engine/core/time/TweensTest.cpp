/*
 * Moves delayed calls and tweens along by passing lengths of time to `update`, and notes in
 * `story` which callbacks ran. Callbacks run inside `update` and may ask for more, cancel others
 * or themselves, or throw. Most tests here are about what such a callback does to the calls around
 * it.
 */
#include "support/ExpectLog.h"

#include "time/Tweens.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace {

using testing::ElementsAre;

class TweensTest : public testing::Test {
protected:
    std::function<void()> say(std::string word) {
        return [this, word] { story.push_back(word); };
    }
    Tweens tweens;
    std::vector<std::string> story;
};

TEST_F(TweensTest, DelayOfZeroRunsAtTheNextUpdateNeverInsideTheRequest) {
    tweens.call(0, [&] {
        story.push_back("outer");
        // This is asked for during an update, so it waits for the next one although its delay is
        // zero. Otherwise a call that keeps asking for itself would never let `update` return.
        tweens.call(0, say("inner"));
        story.push_back("outer is over");
    });
    EXPECT_TRUE(story.empty());
    tweens.update(0.01);
    EXPECT_THAT(story, ElementsAre("outer", "outer is over"));
    tweens.update(0.01);
    EXPECT_THAT(story, ElementsAre("outer", "outer is over", "inner"));
}

TEST_F(TweensTest, CallsDueTogetherRunInTheOrderOfAsking) {
    // "first" and "second" are due at 0.3, "third" already at 0.2. One update passes all three,
    // and then the order of asking decides, not the time at which they were due.
    tweens.call(0.3, say("first"));
    tweens.update(0.1);
    tweens.call(0.2, say("second"));
    tweens.call(0.1, say("third"));
    tweens.update(0.2);
    EXPECT_THAT(story, ElementsAre("first", "second", "third"));
}

TEST_F(TweensTest, PingPongEndsWhereItBegan) {
    std::vector<float> seen;
    tweens.start({.from = 0,
        .to = 10,
        .over = 1,
        .loops = 2,
        .pingPong = true,
        .onUpdate = [&](float x) { seen.push_back(x); },
        .onEnd = say("end")});
    // Each loop takes 1 second, one going there and one coming back. Four updates of 0.5 give 5,
    // 10, 5, 0, and the fifth finds nothing left to do.
    for (int i = 0; i < 5; ++i) tweens.update(0.5);
    EXPECT_THAT(seen, ElementsAre(5, 10, 5, 0));
    EXPECT_THAT(story, ElementsAre("end"));
}

TEST_F(TweensTest, WaitsThenStartsOnceAndLandsExactly) {
    std::vector<float> seen;
    tweens.start({.from = 1,
        .to = 0.1f,
        .over = 0.3,
        .after = 0.1,
        .ease = Ease::inCubic,
        .onStart = say("start"),
        .onUpdate = [&](float x) { seen.push_back(x); }});
    tweens.update(0.05);
    EXPECT_TRUE(story.empty());
    // Thirty steps bring the time to 0.55, well past the end at 0.1 + 0.3 = 0.4.
    for (int i = 0; i < 30; ++i) tweens.update(1.0 / 60);
    EXPECT_THAT(story, ElementsAre("start"));
    // The comparison is exact on purpose: computing 1 + (0.1f - 1) in floats can miss 0.1f by a
    // rounding error, so the last value has to be `to` itself.
    EXPECT_EQ(seen.back(), 0.1f);
    EXPECT_EQ(tweens.count(), 0u);
}

TEST_F(TweensTest, CancellingAStaleOneHitsNothing) {
    const TweenId old = tweens.call(0, say("old"));
    tweens.update(0.1);
    const TweenId young = tweens.call(0, say("young"));
    // The old call has already run. Its id mustn't match the younger one, even if that has taken
    // over its place.
    tweens.cancel(old);
    EXPECT_TRUE(tweens.running(young));
    tweens.update(0.1);
    EXPECT_THAT(story, ElementsAre("old", "young"));
}

TEST_F(TweensTest, CancelledInItsOwnUpdateSaysNothingMore) {
    TweenId self = noTween;
    // The update of 2 seconds passes the end at once, so `onUpdate` and `onEnd` would be due
    // together. Cancelling in the first must hold back the second.
    self = tweens.start({.over = 1, .onUpdate = [&](float) { tweens.cancel(self); }, .onEnd = say("end")});
    TweenId next = noTween;
    // `next` is captured by reference and set below. This call was asked for earlier and so runs
    // earlier, cancelling the other while both are due in the same update.
    tweens.call(0, [&] { tweens.cancel(next); });
    next = tweens.call(0, say("next"));
    tweens.update(2);
    EXPECT_TRUE(story.empty());
}

TEST_F(TweensTest, EndsSilentlyWithItsOwner) {
    auto owner = std::make_unique<Tracked>();
    const TweenId id = tweens.start(
        {.over = 1, .onUpdate = [&](float) { say("moved")(); }, .onEnd = say("end")}, owner.get());
    EXPECT_TRUE(tweens.anyOf(*owner));
    // The tween ends with its owner, without `onEnd`, so its callbacks can't touch what the owner
    // took along.
    owner.reset();
    EXPECT_FALSE(tweens.running(id));
    tweens.update(1);
    EXPECT_TRUE(story.empty());
}

TEST_F(TweensTest, CancelAllInsideACallbackAndRefusalHoldForNewOnes) {
    tweens.call(0, [&] {
        tweens.call(0, say("asked just before"));
        // This drops the call asked for just above and also "behind", which is due in this very
        // update. What is asked for afterwards is kept, unless `refuseNew` is on; then the answer
        // is `noTween`.
        tweens.cancelAll();
        tweens.refuseNew(true);
        EXPECT_EQ(tweens.call(0, say("refused")), noTween);
        tweens.refuseNew(false);
        tweens.call(0, say("after"));
    });
    tweens.call(0, say("behind"));
    tweens.update(0.1);
    tweens.update(0.1);
    EXPECT_THAT(story, ElementsAre("after"));
}

TEST_F(TweensTest, WhatACallbackHeldMayAskForMoreAsItGoes) {
    const auto farewell = [this](std::string word) {
        // A shared pointer runs its deleter even when it holds null. The word is therefore asked
        // for when the finished callback is destroyed, which means that `tweens` gets new calls
        // while it is clearing away old ones.
        return std::shared_ptr<void>(nullptr, [this, word](void*) { tweens.call(0, say(word)); });
    };
    for (const char* word : {"a", "b", "c"}) tweens.call(0, [held = farewell(word)] {});
    tweens.update(0.1);
    tweens.update(0.1);
    EXPECT_THAT(story, ElementsAre("a", "b", "c"));
}

TEST_F(TweensTest, AThrowingCallbackDoesNotHurtTheOthers) {
    tweens.call(0, [] { throw std::runtime_error("lost"); });
    tweens.call(0, say("next"));
    expectLog("delayed call failed: lost");
    tweens.update(0.1);
    EXPECT_THAT(story, ElementsAre("next"));
}

TEST(Ease, BeginsAtNothingAndEndsAtTheWhole) {
    for (int kind = 1; kind <= 38; ++kind) {
        // These two kinds come back to their start, so they end at 0 instead of 1.
        const bool returns = kind == 33 || kind == 34;
        EXPECT_EQ(ease(static_cast<Ease>(kind), 0), 0) << kind;
        EXPECT_EQ(ease(static_cast<Ease>(kind), 1), returns ? 0 : 1) << kind;
        // Just before the end the value must already be close to it, or the motion would jump at
        // the last step.
        EXPECT_NEAR(ease(static_cast<Ease>(kind), 0.999f), returns ? 0 : 1, 0.06) << kind;
    }
    EXPECT_FLOAT_EQ(ease(Ease::outQuad, 0.5f), 0.75f);  // `out` is fast at first
    EXPECT_FLOAT_EQ(ease(Ease::inQuad, 0.5f), 0.25f);
    EXPECT_FLOAT_EQ(ease(Ease::outCubic, 0.5f), 0.875f);
}

}  // namespace
