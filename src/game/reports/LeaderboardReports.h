#pragma once

#include "reports/BOReports.h"

class GameEvent;
class Standings;

// Reports live events in which players or clubs compete: that an event is there, that the player is
// placed among others in it, and how he and his club stood at its end.
class LeaderboardReports : public ReportFamily {
public:
    explicit LeaderboardReports(BOReports& reports) : ReportFamily(reports) {}
    void ReportProgressStartLBEvent(const GameEvent& event, bool started);
    void ReportProgressFinishLBEvent(const GameEvent& event, int place);

private:
    void tellRun(BOBaseEvent& about, const GameEvent& event, bool placed) const;
    void tellClubs(BOBaseEvent& finish, const GameEvent& event) const;
    void tellRelics(BOBaseEvent& finish) const;
    void tellSeashells(BOBaseEvent& finish) const;
    static void tellRivals(BOBaseEvent& finish, const Standings& clubs, int mine);
};
