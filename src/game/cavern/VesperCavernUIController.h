#pragma once

#include "base/Random.h"
#include "cavern/VesperCavernAnimationsBalans.h"
#include "data/NamedEnum.h"
#include "time/Tweens.h"
#include "ui/OwnedPopup.h"

class Animation;
class AssetManager;
class Heart;
class VesperCavernEventController;

// What happens to the heroine in the cavern, as the table of her reactions names it.
#define VC_ANIM_TYPES(value)                                                                                 \
    value(VC_BasicWalk, 0) value(VC_BasicIdle, 1) value(VC_Basic, 2) value(VC_EventIntro, 3)                 \
        value(VC_ReturnGreeting, 4) value(VC_ReactionWinLevel, 5) value(VC_ReactionWinColumn1, 6)            \
            value(VC_ReactionWinColumn2, 7) value(VC_ReactionWinEvent, 8) value(VC_ReactionLose, 9)
NAMED_ENUM(VC_AnimLype, int, VC_ANIM_TYPES)

// The cavern as one sees it: three pillars of sleeping guardians, and the heroine, who waits before the one that is to wake,
// takes part in every level won or lost, and walks on when its chest is taken. The screen lives from the visit's beginning to
// its end, hidden while a level is played; what has happened there is played when it is seen again.
class VesperCavernUIController : public Tracked {
public:
    static constexpr std::string_view screen = "Assets/Bundles/popup/VesperCavern/MetaGameVesperCavern";
    VesperCavernUIController(Heart& game, VesperCavernEventController& cavern);
    ~VesperCavernUIController() override;

    bool Show();               // false without its template
    void OnLoadingComplete();  // it is seen now
    // Back from a level; by a win a pillar may have woken, else -1.
    void OnSwitchMetagame(bool won, bool lost, int finishedMileStone);
    void OnRewardRecieved();      // its chest is taken, and the way leads on
    void RequiredFinishPopup();   // time is up
    void SetActive(bool active);  // hidden while a level is played
    void SetActiveButtons(bool active) const;

private:
    using Reaction = const VesperCavernAnimText*;
    void handleButtonClicked(void (VesperCavernEventController::*what)());
    void setMileStoneLevelID() const;

    // ---- The pillars -------------------------------------------------------------------------------------------------
    [[nodiscard]] Animation* pillar(int mileStone) const;
    void showStage(int mileStone, bool atOnce) const;
    void rejoice() const;
    void initPillarState();
    void playWinAnimation(int mileStone, int level, int finishedMileStone);
    void playLooseAnimation(int mileStone);

    // ---- The heroine -------------------------------------------------------------------------------------------------
    [[nodiscard]] SceneObject* standingPoint(int mileStone) const;
    void walkIn(const SceneObject& to);
    void walkOn(const SceneObject& to);
    void arrive(const glm::vec3& place);
    void goOn();  // ends at once what the player waits for
    [[nodiscard]] Reaction GetVesperCavernAnimText(VC_AnimLype type);
    float play(const std::string& clip);  // gives the length of a round
    void react(
        VC_AnimLype type, bool buttonsComeBack, std::function<void()> then = {}, Seconds speaksAfter = 0);
    void PlayDerovIdle();
    void CancelDerovIdle();
    void showBubble(const std::string& text);

    Heart& m_game;
    VesperCavernEventController& m_vesperCavernEventController;
    VesperCavernAnimationsBalans m_reactions;
    LooseRandom m_random;
    Ref<SceneObject> m_ui, m_allButtonsholder, m_Derov, m_bubblePopup;
    Ref<Animation> m_animationDerov;
    OwnedPopup m_FinishEventPopup;
    bool m_clicked = true;         // buttons answer
    int m_finishedMileStone = -1;  // its chest is being taken
    int m_lastLevelID = 0;         // guardians that are seen awake at the current pillar
    TweenId m_delIdleCall = noTween, m_endOfReaction = noTween, m_speaks = noTween;
    std::function<void()> m_whatFollows;  // while the player waits for the buttons
};
