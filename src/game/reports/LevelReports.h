#pragma once

#include "player/Purse.h"
#include "player/Reasons.h"
#include "reports/LevelTally.h"

struct ReadLevel;
enum class CoreGameType;
enum class LevelPopup;

// Reports how a level goes: that the player looks at it, that it begins, and how it ends, with all that was
// made and used in it.
//
// The report of the end is prepared when the level begins, and kept in a file until the level ends. If
// the program was stopped before that, the next login reports from the file that the level was left.
class LevelReports : public ReportFamily {
public:
    LevelReports(BOReports& reports, Program& program);
    void begin(Heart& game);

    enum class FinishReason { Success = 1, Failure = 2, Abort = 4 };
    void reportLeftover();  // reports a level that an earlier run has left
    void leave();           // reports that the running level was given up
    // Notes coins that the player buys during a level. Without them, the report of its end would tell too few
    // spent coins.
    void OnBoughtGoldInCoreGame(int gold);
    void ReportProductMovementForLevel(ActionId action, std::string_view product, int count,
        int coinsCost = 0, const std::string& package = "", bool beforeLevel = false);
    [[nodiscard]] BOReports::Values armedBoosters() const;
    // The type of the level that was read last.
    [[nodiscard]] CoreGameType type() const { return m_level.type; }

    Event<LevelReason> OnStart;
    Event<FinishReason> OnFinish;

private:
    // Facts for the reports about the level that was read last.
    struct Facts {
        int id = 0;
        CoreGameType type{};
        std::string name;
        int turnsMax = 0, timeMax = 0, division = 0;
        std::vector<std::pair<std::string, int>> goals;  // the largest first
        std::vector<EPieceType> powerUps;                // on the board from the beginning
    };
    void take(const ReadLevel& read);
    void popupOpened(LevelPopup popup);
    void boostersChosen(const BoosterMap& selected, const BoosterMap& infinite);

    void ReportProgressStartForLevel(LevelReason reason);
    void ReportProductsForEvents();
    void tellGoals(BOBaseEvent& start) const;
    void SaveInGameLevelState(const BOBaseEvent& start);
    void keepPending();
    void ReportProgressFinishForLevel(FinishReason reason, bool extraMoves = false);
    void describeBoard(BOBaseEvent& finish) const;
    void tellFinish(BOBaseEvent event, FinishReason reason, const LevelTally& tally, bool extraMoves = false);
    [[nodiscard]] BOReports::Values placesInEvents() const;
    [[nodiscard]] BOReports::Values inCavern() const;  // empty outside the cavern
    [[nodiscard]] BOReports::Values atPillar() const;
    [[nodiscard]] BOReports::Values atSea() const;
    [[nodiscard]] BOReports::Values seashells(bool ofAllClubs) const;  // empty while none are gathered
    [[nodiscard]] int replays() const;

    Program& m_program;
    Path m_file;
    std::optional<BOBaseEvent> m_leftover, m_pending;
    Facts m_level;
    LevelTally m_tally;
    LevelReason m_whereFrom{};    // the place from which the player has begun the level
    Seconds m_leftEventsAt = -1;  // when the player left the events' page to play
    std::string m_lastLevelAttemptUID;
    int m_lastLevelAttemptUIDIdx = -1;
};
