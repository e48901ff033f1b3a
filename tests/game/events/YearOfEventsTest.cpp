// A year of somebody who plays, travels, stays away for weeks, and whose game is cut off at any save.

#include "OwnFolders.h"
#include "TemporaryFolder.h"
#include "player/ids/EventIds.h"
#include "popups/PopupID.h"

#include "Engine.h"
#include "Feature.h"
#include "GameComponents.h"
#include "IslandMoments.h"
#include "LevelMoments.h"
#include "content/AssetManager.h"
#include "events/GameEventsManager.h"
#include "files/Files.h"
#include "net/ServerConnect.h"
#include "net/protocol/SessionRecords.h"
#include "player/MonotonicTimer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <random>

namespace {

using enum EventType;
using enum WhiteboardPredefinedId;

constexpr int hour = 3600, day = 24 * hour;
constexpr int newYear = 1'798'416'000;  // 2026-12-28, with which the calendar begins

// A program that has nothing but live events, and starts in no time.
struct World {
    TemporaryFolder folder;
    Engine engine{{.writable = folder.path(), .shipped = programFolder() / "content", .offScreen = true}};
    ComponentTypes types = gameComponents();
    AssetManager assets{engine.scene,
        {.web = engine.web,
            .routines = engine.routines,
            .clock = engine.clock,
            .crashes = engine.crashes,
            .shipped = engine.shipped,
            .writable = engine.writable},
        types};
    MonotonicTimer& clock = engine.scene.create("clock").add<MonotonicTimer>();
    Quorb::ServerConnect server{engine.web, engine.worker, engine.routines, engine.clock, {}};
    VantrelPrefs prefs{folder.path(), engine.crashes};
    Program program{engine, assets, clock, server, prefs, {}};

    World() { clock.Init(folder.path(), engine.crashes); }
};

// One run of the game, which may be cut off at a save. Nothing is written after that save, and the next run
// begins with its state.
class Session : public Heart {
public:
    Session(World& world, int cutAtSave) : Heart(world.program, false), m_left(cutAtSave) {
        if (whiteboard.Load() != Whiteboard::LoadResult::Success) {
            whiteboard.InitializeWithDefaultValues({}, newYear);
            whiteboard.GetData(CURRENT_LEVEL)->SetValue(60);
        }
        assetManager.levels.installShippedIfMissing();
        levels.refresh();
        const FeatureType events[] = {::feature<GameEventsManager>(FeatureType::Built::withGame)};
        build(events);
    }
    ~Session() override {
        clock.OnReload();
        clock.Enable();
    }

    void SaveWhiteboardData() override {
        if (purse.postponeSave() || cut()) return;
        EXPECT_TRUE(whiteboard.Save());
        --m_left;
    }
    [[nodiscard]] bool cut() const { return m_left == 0; }
    using Heart::m_mode;

    bool SwitchToLevel(
        const BoosterMap&, const BoosterMap&, LevelReason, SceneObject*, CoreGameType) override {
        return false;
    }
    void BackFromLevelToMeta() override {}
    void ReloadGame() override {}
    void ChangeNotificationPermittion() override {}

private:
    int m_left;  // number of saves until the game is cut off; below 0: never
};

class YearOfEvents : public testing::Test {
protected:
    static void SetUpTestSuite() { setResourceFolder(programFolder() / "resources"); }

    void begin(int cutAtSave = -1) {
        session.emplace(world, cutAtSave);
        GameEventsManager& events = *session->feature<GameEventsManager>();
        for (const EventType type : {CLUB_EVENT, RELIC_HUNTER, FLOWER, SEASHELL, LEGENDARY_ARENA})
            events.permit(type, {[] { return true; }});
        // Counts in the player's state what was given. So a cut takes the goods and their count
        // back together.
        events.OnNewEvent.connect([this](GameEvent& event) { count("RUNS", event.type); });
        events.OnChestComplete.connect([this](GameEvent& event, const Chest& chest) {
            const int run = session->whiteboard.valueOf(keyOfCount("RUNS", event.type));
            const int times = count(fmt::format("PAID {} {}", run, chest.requiredValue), event.type);
            EXPECT_TRUE(times == 1 || !event.row().completable);
            if (const auto lives = chest.rewards.find(INFINITIVE_LIVES);
                lives != chest.rewards.end() &&
                (event.type == INFINITE_LIVES || event.type == INFINITE_LIVES_20_MARKS))
                session->whiteboard.GetData("LIVES DUE")->add(lives->second);
        });
        events.OnScheduleDataRecieved(calendar());
        session->islandMoments.shown(1);
    }
    static std::string keyOfCount(std::string_view what, EventType event) {
        return fmt::format("{} {}", what, enumName(event));
    }
    int count(std::string_view what, EventType event) {
        const WhiteboardEntry entry = session->whiteboard.GetData(keyOfCount(what, event));
        entry->add(1);
        return entry->Value();
    }

    // Events of leagues and clubs take turns and run for three days each week. The arena runs every week.
    static Protocol::ReplyLeaderboardsSchedule calendar() {
        Protocol::ReplyLeaderboardsSchedule reply;
        for (auto* list : {&reply.schedule0, &reply.schedule1, &reply.clubs0, &reply.clubs1}) list->emplace();
        for (int week = 0; week < 60; ++week) {
            const std::int64_t start = newYear + week * 7 * day + day + 8 * hour;
            const auto run = [&](int type) { return Protocol::Schedule{type, start, start + 3 * day}; };
            switch (week % 6) {
            case 0: reply.schedule0->push_back(run(0)); break;
            case 1: reply.schedule0->push_back(run(1)); break;
            case 2: reply.clubs0->push_back(run(0)); break;
            default: reply.clubs1->push_back(run(week % 6 - 3)); break;
            }
            reply.schedule1->push_back({0, start, start + 6 * day});
            reply.schedule0->push_back({2, start + 4 * day, start + 4 * day + 12 * hour});
        }
        return reply;
    }

    void setClock(std::int64_t now) {
        world.engine.clock.setUtc(now * 1000);
        world.clock.onServerUTCRecieved(now * 1000);
    }
    bool activeAt(EventType type, std::int64_t at) {
        setClock(at);
        session->feature<GameEventsManager>()->checkEvents();
        return session->feature<GameEventsManager>()->IsGameEventActive(type);
    }

    void checkNow() {
        const GameEventsManager& events = *session->feature<GameEventsManager>();
        int local = 0, global = 0;
        for (const EventRow& row : eventRows()) {
            const GameEvent& event = events.getGameEvent(row.type);
            EXPECT_TRUE(event.AutoOpenPopupID() == PopupID::None || event.isActive())
                << enumName(row.type) << " is announced, and over";
            if (!event.isInProcess()) continue;
            EXPECT_GE(event.secondsToFinish(), 0) << enumName(row.type) << " should be over";
            EXPECT_LE(event.secondsToFinish(), event.getDuration() + 26 * hour);
            if (!event.isActive()) continue;
            local += row.localTime && row.type != HAPPY_HOUR;
            global += row.global();
            for (const Chest& chest : event.chests())
                if (row.completable && row.goal != NONE && chest.requiredValue <= event.getCurrentValue()) {
                    const int run = session->whiteboard.valueOf(keyOfCount("RUNS", row.type));
                    const std::string paid = fmt::format("PAID {} {}", run, chest.requiredValue);
                    EXPECT_EQ(session->whiteboard.valueOf(keyOfCount(paid, row.type)), 1)
                        << enumName(row.type);
                }
        }
        EXPECT_LE(local, 1);
        EXPECT_LE(global, 1);
        EXPECT_EQ(session->whiteboard.valueOf(INFINITE_LIFES_WAITING_METAGAME),
            session->whiteboard.valueOf("LIVES DUE"));
    }

    // Takes the rewards of global events that are over. The player does so only now and then.
    void takeRewards() {
        for (const EventRow& row : eventRows())
            if (row.global() && !session->feature<GameEventsManager>()->IsGameEventActive(row.type))
                session->whiteboard.GetData(row.rewardTaken)->SetValue(1);
        session->feature<GameEventsManager>()->checkEvents();
    }

    int runs(EventType type) { return session->whiteboard.valueOf(keyOfCount("RUNS", type)); }

    World world;
    std::optional<Session> session;
    std::minstd_rand chance{7};
};

TEST_F(YearOfEvents, NothingOverlapsNothingIsStuckAndEachPrizeComesOnce) {
    setClock(newYear);
    begin();
    const int end = newYear + 400 * day;
    while (world.clock.getTotalSecondsNow() < end && !HasFailure()) {
        const int what = static_cast<int>(chance() % 1000);
        if (what < 300) {
            session->levelMoments.won(PlayedLevel{});
            for (const EventRow& row : eventRows())
                if (row.global() && session->feature<GameEventsManager>()->IsGameEventActive(row.type))
                    session->whiteboard.GetData(row.rewardTaken)->SetValue(0);
        } else if (what < 380) {
            session->levelMoments.lost(PlayedLevel{});
        } else if (what < 400) {
            takeRewards();
        } else if (what < 410) {  // changes the time zone, to one between Hawaii and Kiribati
            world.engine.clock.setZone((static_cast<int>(chance() % 25) - 10) * std::int64_t{hour} * 1000);
            session->feature<GameEventsManager>()->checkEvents();
        } else if (what < 413) {
            world.engine.frame(static_cast<int>(chance() % 20) * day);
        } else if (what < 520 || session->cut()) {  // the next run is cut off soon, too
            begin(static_cast<int>(chance() % 12));
        }
        if (session->cut()) begin(static_cast<int>(chance() % 12));
        world.engine.frame(static_cast<int>(chance() % hour));
        if (!session->cut()) checkNow();
    }
    if (HasFailure()) return;
    EXPECT_GE(runs(WIN_STREAK), 15);
    EXPECT_GE(runs(INFINITE_LIVES), 20);
    for (const EventType type : {INFINITE_LIVES_20_MARKS, VESPER_SEA, VESPER_CAVERN, BOOSTER, RAINBOW,
             CLUB_EVENT, RELIC_HUNTER, FLOWER, SEASHELL, LEGENDARY_ARENA, HAPPY_HOUR})
        EXPECT_GE(runs(type), 4) << enumName(type);
}

TEST_F(YearOfEvents, AClockThatRanAheadTakesNothing) {
    constexpr int thursday = newYear + 3 * day + 12 * hour, friday = thursday + day;
    setClock(thursday);
    begin();
    session->levelMoments.won(PlayedLevel{});
    EXPECT_TRUE(activeAt(INFINITE_LIVES, friday));
    EXPECT_TRUE(activeAt(WIN_STREAK, thursday));
    EXPECT_EQ(session->whiteboard.valueOf(STREAK_WIN_PROGRESS_COUNTER), 1);
    EXPECT_FALSE(activeAt(INFINITE_LIVES, thursday + 1));
    EXPECT_TRUE(activeAt(INFINITE_LIVES, friday));
}

TEST_F(YearOfEvents, WithoutLevelsOnlyThatBeginsWhichHasItsOwn) {
    constexpr int friday = newYear + 4 * day + 12 * hour;
    setClock(friday);
    begin();
    session->whiteboard.GetData(CURRENT_LEVEL)->SetValue(session->levels.GetMaxLevelID() + 1);
    Protocol::ReplyLeaderboardsSchedule arena;
    arena.schedule1.emplace().push_back({0, friday + 14 * day + hour, friday + 15 * day});
    session->feature<GameEventsManager>()->OnScheduleDataRecieved(arena);
    EXPECT_FALSE(activeAt(WIN_STREAK, friday + 3 * day));
    EXPECT_TRUE(activeAt(VESPER_CAVERN, friday + 3 * day)) << "in the place of the streak";
    EXPECT_TRUE(activeAt(VESPER_CAVERN, friday + 7 * day));
    EXPECT_FALSE(activeAt(VESPER_SEA, friday + 13 * day));
    EXPECT_TRUE(activeAt(VESPER_SEA, friday + 14 * day + hour)) << "levels of the arena count";
    EXPECT_FALSE(activeAt(INFINITE_LIVES, friday + 28 * day));
    session->whiteboard.GetData(CURRENT_LEVEL)->SetValue(session->levels.GetMaxLevelID());
    EXPECT_TRUE(activeAt(INFINITE_LIVES, friday + 28 * day)) << "there are new ones";
}

TEST_F(YearOfEvents, WhatCanNoLongerBeWonGivesWay) {
    constexpr int monday = newYear + 7 * day + 12 * hour;
    setClock(monday);
    begin();
    session->levelMoments.won(PlayedLevel{});
    EXPECT_TRUE(activeAt(WIN_STREAK, monday));
    EXPECT_FALSE(activeAt(VESPER_CAVERN, monday));
    session->whiteboard.GetData(CURRENT_LEVEL)->SetValue(session->levels.GetMaxLevelID() + 1);
    const GameEventsManager& events = *session->feature<GameEventsManager>();
    EXPECT_TRUE(events.IsGameEventActive(VESPER_CAVERN)) << "from the last level on";
    EXPECT_FALSE(events.IsGameEventActive(WIN_STREAK));
    begin();
    checkNow();
    EXPECT_TRUE(activeAt(VESPER_CAVERN, monday + day));
    EXPECT_FALSE(activeAt(WIN_STREAK, monday + day));
}

// The spring fills up on its second day, and then a new one may begin. The new one begins when the player
// next looks at the events, but not before he has seen the full bar of the old one.
TEST_F(YearOfEvents, WhatHeHasWonStaysUntilHeIsBackOnTheIsland) {
    constexpr int friday = newYear + 4 * day + 12 * hour;
    setClock(friday);
    begin();
    session->m_mode = GameMode::Core;
    const GameEvent& spring = session->feature<GameEventsManager>()->getGameEvent(INFINITE_LIVES);
    EXPECT_TRUE(activeAt(INFINITE_LIVES, friday + day));
    while (spring.isActive()) session->levelMoments.won(PlayedLevel{});
    EXPECT_FALSE(activeAt(INFINITE_LIVES, friday + day));
    EXPECT_EQ(spring.progress(), 1);
    session->m_mode = GameMode::Metagame;
    EXPECT_TRUE(activeAt(INFINITE_LIVES, friday + day));
    EXPECT_EQ(spring.progress(), 0);
}

// On Mondays the streak and the cavern are due together, and the streak comes first. The cavern comes on the
// second Friday.
TEST_F(YearOfEvents, TheNextRunIsTheNextThatHeWillMeet) {
    constexpr int atFive = newYear + 5 * hour;  // an hour before the first event
    setClock(atFive);
    begin();
    const GameEvent& cavern = session->feature<GameEventsManager>()->getGameEvent(VESPER_CAVERN);
    EXPECT_EQ(cavern.secondsToStart(), 11 * day + hour);
    session->whiteboard.GetData(CURRENT_LEVEL)->SetValue(session->levels.GetMaxLevelID() + 1);
    EXPECT_FALSE(activeAt(VESPER_CAVERN, atFive));
    EXPECT_EQ(cavern.secondsToStart(), hour) << "without levels there is no streak";
}

}  // namespace
