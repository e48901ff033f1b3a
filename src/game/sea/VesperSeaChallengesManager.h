#pragma once

#include "Feature.h"
#include "content/VesperSeaChallengesBallanceData.h"
#include "level/LevelDeeds.h"
#include "level/TaskSign.h"
#include "player/SavesSoon.h"

class GameEvent;

// The tasks of the voyage over the sea, one for each float on the way. What the player does in levels is
// counted. A finished task moves the event on by one, which opens its chests. The next task counts from the
// next level on.
class VesperSeaChallengesManager : public Applicant {
public:
    VesperSeaChallengesManager(Heart& game, GameEvent& event);

    void OnStartNewEvent();
    // To be called when the event has begun, after each start of the program, and at each look at the events.
    void OnStartEvent();

    Event<int> OnPoints;  // raised on the island, with the points that the level has brought

    [[nodiscard]] const VesperSeaChallenge* getCurrentChallenge() const { return m_currentChallenge; }
    [[nodiscard]] int getCurrentChallengeID() const {
        return m_currentChallenge ? m_currentChallenge->id : -1;
    }
    [[nodiscard]] int getCurrentChallengeValue() const { return m_currentValue->Value(); }
    // How much of the task was done when the player last saw it.
    [[nodiscard]] int getChallengePreviousValue() const { return m_previousChallengeValue; }
    void OnUpdatePreviousChallengeValue() { m_previousChallengeValue = getCurrentChallengeValue(); }
    [[nodiscard]] const VesperSeaChallenge* GetChallengeByID(int id) const;
    void setChallengeIcon(const VesperSeaChallenge& challenge, SceneObject& holder) const;

    void ChallengeAction(VesperSeaChallengeActionType type, int amount,
        EPieceType trigger = EPieceType::UNKNOWN, EPieceType piece = EPieceType::UNKNOWN);
    void OnOpenRetryLevel();

private:
    void listenToLevels();
    void OnLevelStart();
    void OnlevelWin(const LevelDeeds::Win& win);
    void OnSwitchMetagame();
    void checkChallengeForceComplete();
    void onStepComplete();
    void setNewChallenge();
    void InitBallanceData();
    [[nodiscard]] const VesperSeaChallenge* getNextChallenge() const;
    [[nodiscard]] bool isLegendaryOnly() const;  // the player has no level of the story left

    Heart& m_game;
    GameEvent& m_gameEvent;
    std::vector<VesperSeaChallenge> m_challenges;
    const VesperSeaChallenge* m_currentChallenge = nullptr;
    WhiteboardEntry m_currentValue, m_currentID, m_progress, m_collectedInLevel;
    SavesSoon m_saveSoon;
    LevelDeeds m_deeds;
    TaskSign m_sign;
    int m_onStartLevelProgresssValue;
    int m_previousChallengeValue;
    bool m_challengeActionBlocked = false;  // nothing counts until the next level
};
