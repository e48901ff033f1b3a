#include "support/ExpectLog.h"

#include "base/Event.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace {

using testing::ElementsAre;

struct Heard : Tracked {
    explicit Heard(std::vector<std::string>& story, std::string word = "")
        : log(story), name(std::move(word)) {}
    void hear(int value) { log.push_back(name + std::to_string(value)); }
    void knock() { log.push_back(name + "!"); }
    std::vector<std::string>& log;
    std::string name;
};

TEST(Event, CallsInOrderAndDetachesByObjectAndMethod) {
    std::vector<std::string> log;
    Heard a(log, "a"), b(log, "b");
    Event<int> event;
    event.connect(&a, &Heard::hear);
    event.connect(&b, &Heard::hear);
    event.connect(&a, &Heard::knock);  // a handler may take fewer arguments
    event.connect(&a, &Heard::hear);
    EXPECT_EQ(event.connectOnce(&a, &Heard::hear), HandlerId::none);
    event(1);
    EXPECT_TRUE(event.disconnect(&a, &Heard::hear));  // removes one connection at a time
    EXPECT_FALSE(event.disconnect(&b, &Heard::knock));
    event(2);
    EXPECT_THAT(log, ElementsAre("a1", "b1", "a!", "a1", "b2", "a!", "a2"));
}

TEST(Event, HandlerMayDetachOthersAttachMoreAndRaiseAgain) {
    std::vector<std::string> log;
    Heard later(log, "later"), added(log, "added");
    Event<int> event;
    event.connect([&](int value) {
        if (value > 1) return;
        event.disconnect(&later, &Heard::hear);
        event.connect(&added, &Heard::hear);
        event(2);
    });
    event.connect(&later, &Heard::hear);
    event(1);
    // Event 1 reaches exactly the handlers that were connected when it was raised.
    EXPECT_THAT(log, ElementsAre("added2", "later1"));
}

TEST(Event, HandlerMayDestroyTheSenderAndTheRestStillRun) {
    std::vector<std::string> log;
    Heard last(log, "last");
    auto event = std::make_unique<Event<int>>();
    event->connect([&](int) { event.reset(); });
    event->connect(&last, &Heard::hear);
    (*event)(7);
    EXPECT_THAT(log, ElementsAre("last7"));
}

TEST(Event, SkipsHandlersWhoseOwnerIsGone) {
    std::vector<std::string> log;
    auto gone = std::make_unique<Heard>(log, "gone");
    Event<int> event;
    event.connect([&](int) { gone.reset(); });
    event.connect(gone.get(), &Heard::hear);
    event.connect(*gone, [&](int) { log.push_back("free handler"); });
    event(1);
    event(2);
    EXPECT_TRUE(log.empty());
}

TEST(Event, ForgetsHandlersWhoseOwnerIsGoneWhenTheNextOneComes) {
    auto shown = std::make_shared<int>(1);
    const std::weak_ptr<int> held = shown;
    auto popup = std::make_unique<Tracked>();
    Event<> languageChanged;
    languageChanged.connect(*popup, [shown] {});
    shown.reset();
    popup.reset();
    languageChanged.connect([] {});
    EXPECT_TRUE(held.expired());
}

TEST(Event, AThrowingHandlerEndsAlone) {
    std::vector<std::string> log;
    Heard next(log, "next");
    Event<int> event;
    event.connect([](int) { throw std::runtime_error("no coins"); });
    event.connect(&next, &Heard::hear);
    expectLog("event handler failed: no coins");
    event(1);
    EXPECT_THAT(log, ElementsAre("next1"));
}

TEST(Ref, ReadsAsNoneOnceTheThingIsGone) {
    std::vector<std::string> log;
    auto thing = std::make_unique<Heard>(log);
    const Ref<Heard> ref = *thing;
    const Ref<Tracked> base = ref;
    Heard copy = *thing;
    EXPECT_TRUE(ref && base);
    thing.reset();
    EXPECT_EQ(ref.get(), nullptr);
    EXPECT_FALSE(base);
    EXPECT_EQ(Ref<Heard>(copy).get(), &copy);
}

}  // namespace
