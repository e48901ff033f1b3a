/*
 * Drives coroutines frame by frame with a clock turned by hand and follows them through the words
 * they add to `story`. `Routines::start` runs a routine up to its first wait; after that `update`
 * and `endOfFrame` take it further. A routine ends by finishing, throwing, being stopped or losing
 * its owner, and the others go on.
 */
#include "support/ExpectLog.h"

#include "time/Routine.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace {

using testing::ElementsAre;

class RoutineTest : public testing::Test {
protected:
    // The clock must move first, since waits are measured by it. `endOfFrame` comes last, so a
    // routine that reaches that wait during `update` goes on in the same frame.
    void frame(Seconds length = 0.1) {
        clock.nextFrame(length);
        routines.update();
        routines.endOfFrame();
    }
    // `routines` is built on the clock, so the clock has to be declared first; it is then also
    // destroyed last.
    Clock clock{Clock::Drive::byHand};
    Routines routines{clock};
    std::vector<std::string> story;
};

// `who` is taken by value because the routine lives on after this call returns. `story` is a
// reference and must outlive the routine.
Routine walk(std::vector<std::string>& story, std::string who) {
    story.push_back(who + " begins");
    co_await nextFrame();
    story.push_back(who + " next");
    co_await seconds(0.25);
    story.push_back(who + " waited");
    co_await endOfFrame();
    story.push_back(who + " ends");
}

// All compilers in use handle routines of this form correctly: the wait stands alone, and callbacks are made
// before it.
TEST_F(RoutineTest, RunsToItsFirstWaitAtOnceAndThenWithTheFrames) {
    routines.start(walk(story, "a"));
    EXPECT_THAT(story, ElementsAre("a begins"));
    frame();
    EXPECT_THAT(story, ElementsAre("a begins", "a next"));
    // The wait of 0.25 began at 0.1 and is over at 0.35. The frames at 0.2 and 0.3 come too early,
    // the one at 0.4 ends it.
    frame();
    frame();
    EXPECT_EQ(story.size(), 2u);
    frame();
    EXPECT_THAT(story, ElementsAre("a begins", "a next", "a waited", "a ends"));
}

Routine waitForAnswer(std::shared_ptr<std::string> answer, std::vector<std::string>& story) {
    const std::function<bool()> arrived = [answer] { return !answer->empty(); };
    co_await until(arrived);
    story.push_back(*answer);
}

Routine failAfterAFrame() {
    co_await nextFrame();
    throw std::runtime_error("no such island");
}

TEST_F(RoutineTest, OneThatThrowsEndsAloneAndTheOthersGoOn) {
    const auto answer = std::make_shared<std::string>();
    const RoutineId failing = routines.start(failAfterAFrame());
    routines.start(waitForAnswer(answer, story));
    expectLog("routine failed: no such island");
    frame();
    EXPECT_FALSE(routines.running(failing));
    *answer = "yes";
    frame();
    EXPECT_THAT(story, ElementsAre("yes"));
}

// `self` is a reference because the id is known only once `start` has returned. By then the
// routine has run to its first wait, so it mustn't read the id before that.
Routine stopItself(Routines& routines, const RoutineId& self, std::vector<std::string>& story) {
    co_await nextFrame();
    // Stopping doesn't cut off the step that is running: it goes on to the next wait and is never
    // resumed from there.
    routines.stop(self);
    story.push_back("still in the step");
    co_await nextFrame();
    story.push_back("never");
}

TEST_F(RoutineTest, StopsByHandleFromInsideAndWithItsOwner) {
    RoutineId self = RoutineId::none;
    self = routines.start(stopItself(routines, self, story));
    auto owner = std::make_unique<Tracked>();
    const RoutineId owned = routines.start(walk(story, "owned"), owner.get());
    owner.reset();
    EXPECT_FALSE(routines.running(owned));
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_THAT(story, ElementsAre("owned begins", "still in the step"));
}

TEST(Clock, MovesEveryTimeTogetherWhenTurnedByHand) {
    Clock clock(Clock::Drive::byHand);
    clock.setUtc(1'000'000);
    clock.setZone(7'200'000);
    const std::int64_t boot = clock.bootMilliseconds();
    // The scale changes only the frame time, 1.5 * 2 = 3. Real time, UTC and the time since boot
    // move by 1.5 seconds, and local time is UTC plus the zone: 1001500 + 7200000 = 8201500.
    clock.setTimeScale(2);
    clock.nextFrame(1.5);
    EXPECT_DOUBLE_EQ(clock.frame(), 3);
    EXPECT_DOUBLE_EQ(clock.real(), 1.5);
    EXPECT_EQ(clock.utcMilliseconds(), 1'001'500);
    EXPECT_EQ(clock.localMilliseconds(), 8'201'500);
    EXPECT_EQ(clock.toUtc(clock.localMilliseconds()), clock.utcMilliseconds());
    EXPECT_EQ(clock.bootMilliseconds(), boot + 1500);
}

}  // namespace
