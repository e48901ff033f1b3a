#pragma once

#include "reports/BOReports.h"

class GameEvent;
class LevelReports;
struct Chest;

// Live events: they begin, the player gets on in them, and they end, some of them with a place among others.
class EventReports : public ReportFamily {
public:
    EventReports(BOReports& reports, LevelReports& levels) : ReportFamily(reports), m_levels(levels) {}
    void begin(Heart& game);

private:
    void ReportProgressStart(const GameEvent& event, bool started);
    void ReportProgressFinishEvent(const GameEvent& event, int id, int lastCheckpoint);
    void ReportProgressFinishLBEvent(const GameEvent& event, int place);
    void ReportProductMovementEvent(const GameEvent& event, const Chest& chest);
    void FoundFinishedLocalEvents();

    // What a record of leaderboards tells of the run, and of how clubs stand in it.
    [[nodiscard]] BOReports::Values leaderboardOf(const GameEvent& event, bool placed) const;
    [[nodiscard]] BOReports::Values clubsOf(const GameEvent& event) const;

    LevelReports& m_levels;
};
