#pragma once

#include "base/Random.h"
#include "cavern/VesperCavernAnimationsBalans.h"
#include "data/NamedEnum.h"
#include "popups/OwnedPopup.h"
#include "time/Tweens.h"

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

// The cavern's screen: three pillars of sleeping guardians, and the heroine. She stands before the pillar
// that is to wake next, reacts to each level won or lost, and walks on when the pillar's chest is taken. The
// screen lives as long as the visit. While a level is played it is hidden; afterwards it shows what the level
// has changed.
class VesperCavernUIController : public Tracked {
public:
    static constexpr std::string_view screen = "Assets/Bundles/popup/VesperCavern/MetaGameVesperCavern";
    VesperCavernUIController(Heart& game, VesperCavernEventController& cavern);
    ~VesperCavernUIController() override;

    bool Show();               // false if its template is missing
    void OnLoadingComplete();  // the loading picture is gone
    // The player is back from a level. `finishedMileStone` is the pillar that his win has woken, or -1.
    void OnSwitchMetagame(bool won, bool lost, int finishedMileStone);
    void OnRewardRecieved();      // the pillar's chest is taken: the heroine walks on
    void RequiredFinishPopup();   // tells that the event's time is up
    void SetActive(bool active);  // hidden while a level is played
    void SetActiveButtons(bool active) const;

private:
    using Reaction = const VesperCavernAnimText*;
    void handleButtonClicked(void (VesperCavernEventController::*what)());
    void setMileStoneLevelID() const;

    // ---- The pillars ----------------------------------------------------------------------------
    [[nodiscard]] Animation* pillar(int mileStone) const;
    void showStage(int mileStone, bool atOnce) const;
    void rejoice() const;
    void initPillarState();
    void playWinAnimation(int mileStone, int level, int finishedMileStone);
    void playLooseAnimation(int mileStone);

    // ---- The heroine ----------------------------------------------------------------------------
    [[nodiscard]] SceneObject* standingPoint(int mileStone) const;
    void walkIn(const SceneObject& to);
    void walkOn(const SceneObject& to);
    void arrive(const glm::vec3& place);
    void goOn();  // called on a press: ends the heroine's walk or reaction at once
    [[nodiscard]] Reaction GetVesperCavernAnimText(VC_AnimLype type);
    float play(const std::string& clip);  // returns the length of the clip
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
    bool m_clicked = true;         // false: the buttons do nothing just now
    int m_finishedMileStone = -1;  // the pillar whose chest is being taken; -1: none
    int m_lastLevelID = 0;         // guardians shown awake at the current pillar
    TweenId m_delIdleCall = noTween, m_endOfReaction = noTween, m_speaks = noTween;
    std::function<void()> m_whatFollows;  // what goOn() does: the end of the heroine's walk or reaction
};
