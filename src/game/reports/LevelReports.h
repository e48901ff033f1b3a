#pragma once

#include "catalogue/PieceTypes.h"
#include "level/LevelTypes.h"
#include "player/Purse.h"
#include "reports/BOReports.h"

#include <array>

struct PlayedLevel;
struct ReadLevel;
enum class LevelPopup;

// How a level goes: it is looked at, begins, and ends, with all that was made and used in it.
//
// Its end is written down when it begins, and kept in a file until it has come. What a program that was stopped has left there
// is told at the next login: that level was left.
class LevelReports : public ReportFamily {
public:
    LevelReports(BOReports& reports, Program& program);
    void begin(Heart& game);

    enum class FinishReason { Success = 1, Failure = 2, Abort = 4 };
    void reportLeftover();  // by an earlier run
    void leave();           // the level that is played won't come to its end
    void OnBoughtGoldInCoreGame(int gold);
    void ReportProductMovementForLevel(const MoveReason& moved, bool beforeLevel = false);
    [[nodiscard]] BOReports::Values armedBoosters() const;

    Event<LevelReason> OnStart;
    Event<FinishReason> OnFinish;

private:
    // What is to be told of the level that was read last.
    struct Facts {
        int id = 0;
        CoreGameType type = CoreGameType::Regular;
        std::string name;
        int turnsMax = 0, timeMax = 0, chibis = 0, division = 0;
        std::vector<std::pair<std::string, int>> goals;  // the largest first
        std::vector<EPieceType> powerUps;                // that lie there from the beginning
    };
    enum class BoosterAction { Prelevel, LevelPreset, OutOfMoves, Chest, Created, Activated };

    void take(const ReadLevel& read);
    void ReportProgressStartForLevel(LevelReason reason);
    void SaveInGameLevelState(const BOBaseEvent& start);
    void ReportProgressFinishForLevel(FinishReason reason, bool extraMoves = false);
    void describeBoard(BOBaseEvent& finish) const;
    [[nodiscard]] BOReports::Values placesInEvents() const;
    [[nodiscard]] BOReports::Values seashells(bool ofAllClubs) const;  // none while they aren't gathered
    void summarise(const BOBaseEvent& finish);
    void keepPending();

    void AddBooster(std::string_view type, BoosterAction action);
    void countPowerUp(EPieceType type, bool made);
    void ReportBoostersExplosion(int count);
    void ReportPrelevelBoosters(const BoosterMap& selected, const BoosterMap& infinite);
    void ReportBoosterActivation(std::string_view product);

    [[nodiscard]] const std::string& attemptUID(int attempt);
    [[nodiscard]] int replays() const;

    Program& m_program;
    Path m_file;
    std::optional<BOBaseEvent> m_leftover, m_pending;
    Facts m_level;
    LevelReason m_whereFrom = LevelReason::Intro;
    std::string m_lastLevelAttemptUID;
    int m_lastLevelAttemptUIDIdx = -1;

    // Since the level began
    std::array<int, 6> m_explosionsCounter{};  // so many power-ups in one turn; the last one: or more
    int m_explosionsCounterMax = 0, m_doubleChibiExplosionsCounter = 0;
    std::array<int, 5> m_boostersGenerated{}, m_boostersExploded{};
    FileMap<std::string, int> m_collected;  // tiles by colour
    // Until it has ended
    struct Tally {
        std::string_view type, action;
        int count;
    };
    std::vector<Tally> m_boosters;
    FileMap<std::string, int> m_levelBoosters;  // by product
};
