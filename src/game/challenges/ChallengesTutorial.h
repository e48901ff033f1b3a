#pragma once

#include "Feature.h"
#include "lessons/PointedOut.h"
#include "popups/OwnedPopup.h"

class ChallengesManager;

// Teaches the daily tasks. The first task is already done when it comes: a hand leads the player to its
// reward, and from there to a pack that the points buy. He can do anything else meanwhile.
class ChallengesTutorial : public Applicant {
public:
    enum TutorialStep {
        None,
        Announcement_TutorialChallengeComplete,
        OpenQuestPopup,
        ClaimReward,
        OpenShop,
    };
    ChallengesTutorial(Heart& game, ChallengesManager& challenges);

    [[nodiscard]] bool begun() const { return m_step->Value() > None; }
    void start();
    void OnQuestPopupOpen(const SceneObject& popup);
    void OnClaim();  // the player takes the reward; called within the save that pays it

private:
    void OpenAnnouncementPopup();
    void OnPackShown(SceneObject& button);
    void move(TutorialStep from, TutorialStep to);
    void pointAt(SceneObject* control);

    Heart& m_game;
    ChallengesManager& m_challenges;
    WhiteboardEntry m_step;  // the last step done
    OwnedPopup m_announcement, m_guide;
    Ref<SceneObject> m_counter;  // the counter of points in the quest popup
    std::unique_ptr<PointedOut> m_tutorialArrow;
};
