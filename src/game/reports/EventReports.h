#pragma once

#include "player/Reasons.h"
#include "reports/LeaderboardReports.h"

class LevelReports;
struct Chest;

// Reports live events: that they begin, how the player gets on in them and opens chests, and that they end.
class EventReports : public ReportFamily {
public:
    EventReports(BOReports& reports, LevelReports& levels)
        : ReportFamily(reports), m_levels(levels), m_leaderboards(reports) {}
    void begin(Heart& game);

private:
    void begun(const GameEvent& event);
    void FoundFinishedLocalEvent(const GameEvent& event);
    void ReportProgressFinishEvent(const GameEvent& event, int lastCheckpoint);
    void ReportProgressChallengeEvent(const std::string& goal, std::string_view name, int done, int how);
    void ReportVesperCavernFinishEvent(const GameEvent& event);
    void ReportInCavern(const GameEvent& event, int action);
    void ReportProductMovementVesperCavernReward(const GameEvent& event, const Chest& chest);
    void ReportVesperSeaFinishEvent(const GameEvent& event, bool reached);
    void ReportProductMovementVesperSeaReward(const Chest& chest, int number);
    void ReportProductMovementEvent(const GameEvent& event, const Chest& chest);
    void ReportProductMovementSeaShellReward(const GameEvent& event, const Chest& chest);
    void ReportProductMovementEventFlowers(const GameEvent& event, int flowers, ActionId action);

    LevelReports& m_levels;
    LeaderboardReports m_leaderboards;
};
