#pragma once

#include "popups/PopupController.h"
#include "scene/ComponentType.h"
#include "scene/SceneObject.h"
#include "time/Clock.h"

class LevelManager;

// The feast at the end of a won level, stage after stage: all goals reached; the power-ups that are left go
// off; the moves that are left become more of them; at last the popup with the reward. What was won has been
// paid before it begins.
class WonAnimationSequence : public Component, public PopUpListener {
public:
    static WonAnimationSequence& createAnimationSequence(LevelManager& levelManager);
    void StartSequence(SceneObject* skipButton);
    void Skip();                                         // goes to the reward at once
    void StopCurrentState() { m_stateComplite = true; }  // what the stage waited for has happened

    void handleOpenPopup(const std::string&) override {}
    void handleClosePopup(const std::string& name) override;
    void handleSendAnimationEvent(const std::string&, const std::string&) override {}

protected:
    void frame() override;
    void destroy() override;

private:
    struct Stage {
        Seconds idle;  // how long the stage lasts; 0: something else ends it
        void (WonAnimationSequence::*onStart)();
        bool fires = false;  // power-ups go off one after the other
    };
    static std::span<const Stage> stages();
    void start(std::size_t stage);
    void hurry();

    void openAllGoalsCompleted();
    void countCoins();
    void fireBoosters();
    void placeMoves();
    void finish();

    Ref<LevelManager> m_levelManager;
    Ref<SceneObject> m_skipButtonObject;
    Ref<SceneObject> m_allGoalsCompletedPopup;
    std::string m_allGoalsCompletedPopupName;
    std::size_t m_currentState = 0;
    Seconds m_idleTime = 0;
    Seconds m_firing = 0;
    bool m_stateComplite = false;
    bool m_repeatState = false;
};
