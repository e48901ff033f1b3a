#pragma once

#include "Feature.h"
#include "content/ChallengesBallanceData.h"
#include "level/LevelDeeds.h"
#include "level/TaskSign.h"
#include "player/SavesSoon.h"
#include "popups/OwnedPopup.h"

#include <memory>

class ChallengeNotification;
class ChallengesTutorial;
class QuestPopupCtrl;

// The daily tasks. From level 100 on the player has one task at a time, such as to win levels or to collect
// tiles of a colour. A finished task waits for him among the quests, and pays coins, and points that buy
// packs in the shop. After a while the next task comes, up to a number per day.
//
// The state of the current task is not stored: each start derives it from the player's state.
class ChallengesManager : public Feature {
public:
    using Challenge = ChallengesBallanceData::Challenge;
    enum class Challengestate { Locked, InProgress, ClaimRequired, CoolDown, DailyCompleted };
    enum class ChallengeFinish { Success = 1, Failure = 2 };
    static constexpr int unlockLevel = 100;

    explicit ChallengesManager(Heart& game);
    ~ChallengesManager() override;
    void begin() override;

    Event<Challengestate> OnChallengeStateChanged;
    // For the statistics: a task has begun; a task has ended, with the amount that was done.
    Event<const Challenge&> OnStarted;
    Event<const Challenge&, int, ChallengeFinish> OnFinished;

    [[nodiscard]] bool Unlocked() const { return m_unlocked; }
    [[nodiscard]] Challengestate GetChallengestate() const { return m_challengeState; }
    [[nodiscard]] const Challenge* getCurrentChallenge() const { return m_currentChallenge; }
    [[nodiscard]] int getCurrentChallengeValue() const { return m_challengeCurrentValue->Value(); }
    [[nodiscard]] int getChallengePreviousValue() const { return m_previousChallengeValue; }
    [[nodiscard]] int GetChallengesMaxValue() const { return m_challengesMaxValue; }
    [[nodiscard]] bool ChallengeBarFull() const { return m_challengePoints->Value() >= m_challengesMaxValue; }
    [[nodiscard]] int nextChallengeAt() const;  // the time of the next task, while none runs

    // The player has done something that a task may count. `trigger` has caused it, `piece` is what it
    // happened to.
    void ChallengeAction(ChallengeActionType type, int amount, EPieceType trigger = EPieceType::UNKNOWN,
        EPieceType piece = EPieceType::UNKNOWN);
    // Pays the finished task and moves on, in one save. False when no reward is due.
    bool AddReward();
    void OnChallengeView();  // the player sees the task among the quests
    void setButtonQuestUI() const;
    void CreateNotification();  // tells what the player has done since the last notification
    // Adds the task's picture to `holder`; null if there is no such picture.
    SceneObject* createChallengeIcon(const Challenge& challenge, SceneObject& holder) const;

    // ---- The tutorial ---------------------------------------------------------------------------
    [[nodiscard]] ChallengesTutorial* GetChallengesTutorial() const { return m_challengesTutorial.get(); }
    void SetTutorialChallengeComplete();
    void OnTutorialComplete();

private:
    void onIslandShown();
    void Init();
    void initChallengeState();
    void listenToLevels();
    void listenToOthers();
    void OnlevelWin(const LevelDeeds::Win& win);
    void setNewChallenge(int id);
    void drawAnew();
    [[nodiscard]] bool moreWillCome() const;
    [[nodiscard]] bool canBeDone(const Challenge& challenge) const;
    [[nodiscard]] int getRandomID() const;
    [[nodiscard]] std::vector<const Challenge*> getSiutableChallengeIds() const;
    void endCoolDown();
    void rest();       // no task until the next one is due, or until tomorrow
    void ontimeOut();  // the day is over
    void DailyReset();
    void resetDailyTimer();
    [[nodiscard]] int dayEnds() const;
    void setChallengeState(Challengestate state);
    void NotificationRequired();
    void showCard(QuestPopupCtrl& popup);
    void explain();
    [[nodiscard]] const Challenge* find(int id) const;
    void callAt(int& pending, int when, void (ChallengesManager::*what)());

    Heart& m_game;
    std::vector<Challenge> m_challenges;
    const Challenge* m_currentChallenge = nullptr;
    Challengestate m_challengeState = Challengestate::Locked;
    bool m_unlocked = false;
    int m_coolDownSec = 1800, m_dailyMaxChallenges = 2, m_challengesMaxValue = 100;
    WhiteboardEntry m_challengePoints, m_challengeCurrentValue, m_challengeTotalValue,
        m_challengeDailyTimeOut, m_challengeCoolDownTimeOut, m_challengeDailyCompleted, m_challengeLastGroup,
        m_challengeCurrentID, m_currentRewardRecieved, m_lastViewedChallengeID,
        m_lastViewedCompletedChallengeID, m_chalengeStartTime;
    SavesSoon m_saveSoon;
    LevelDeeds m_deeds;
    TaskSign m_sign;
    std::unique_ptr<ChallengesTutorial> m_challengesTutorial;
    OwnedPopup m_guide;
    std::unique_ptr<ChallengeNotification> m_challengeNotification;
    bool m_waitingChallengeNotification = false;  // asked for, and not open yet
    int m_previousChallengeValue = 0;             // the task's progress that the player has seen last
    int m_dailyCall = -1, m_coolDownCall = -1;    // callbacks of the clock
};
