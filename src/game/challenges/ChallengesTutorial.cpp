#include "challenges/ChallengesTutorial.h"

#include "challenges/ChallengesManager.h"
#include "player/ids/ChallengeIds.h"
#include "popups/PopupID.h"
#include "shop/ChallengePacks.h"

ChallengesTutorial::ChallengesTutorial(Heart& game, ChallengesManager& challenges)
    : m_game(game),
      m_challenges(challenges),
      m_step(game.whiteboard.GetData(CHALLENGES_TUTORIAL_STEP_COMPLETE)) {
    game.popups.AddApplicant(*this, PopupID::ChallengeAnnouncement, [this] { OpenAnnouncementPopup(); });
    auto& packs = *game.feature<ChallengePacks>();
    packs.OnShown.connect(this, &ChallengesTutorial::OnPackShown);
    packs.OnBought.connect(*this, [this] { m_challenges.OnTutorialComplete(); });  // destroys this tutorial
}

void ChallengesTutorial::start() {
    if (!begun()) SetAutoOpenPopupID(PopupID::ChallengeAnnouncement);
}

void ChallengesTutorial::move(TutorialStep from, TutorialStep to) {
    if (m_step->Value() != from) return;
    m_step->SetValue(to);
    m_game.SaveWhiteboardData();
}

void ChallengesTutorial::OpenAnnouncementPopup() {
    const SceneObject* popup =
        m_announcement.ask(m_game.assetManager, "Assets/Bundles/popup/Challenges/ChallengeEventOpen",
            {{"ShowButton", [this] { m_game.hud.press("ButtonQuest"); }}, {"ButtonClose"}});
    if (!popup) return SetAutoOpenPopupID(PopupID::ChallengeAnnouncement);
    popup->need<ButtonForwarder>().answer(*this, {{"ButtonInfo", [this] {
                                                       m_guide.ask(m_game.assetManager,
                                                           "Assets/Bundles/popup/Challenges/ChallengeGuide1",
                                                           {{"ButtonClose"}});
                                                   }}});
    move(None, Announcement_TutorialChallengeComplete);
    m_challenges.SetTutorialChallengeComplete();  // may destroy this tutorial
}

void ChallengesTutorial::pointAt(SceneObject* control) {
    m_tutorialArrow.reset();
    if (control) m_tutorialArrow = std::make_unique<PointedOut>(m_game.assetManager, nullptr, *control);
}

void ChallengesTutorial::OnQuestPopupOpen(const SceneObject& popup) {
    m_counter = popup.findBelow("ButtonChallenge");
    move(Announcement_TutorialChallengeComplete, OpenQuestPopup);
    if (m_step->Value() == OpenQuestPopup) pointAt(popup.findBelow("ButtonClaim"));
    if (m_step->Value() == ClaimReward) pointAt(m_counter.get());
}

void ChallengesTutorial::OnClaim() {
    m_step->SetValue(ClaimReward);
    pointAt(m_counter.get());
}

void ChallengesTutorial::OnPackShown(SceneObject& button) {
    move(ClaimReward, OpenShop);
    if (m_step->Value() == OpenShop) pointAt(&button);
}
