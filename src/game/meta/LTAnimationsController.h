#pragma once

#include "time/Tweens.h"
#include "widgets/LTAnimation.h"

class MonotonicTimer;
class PopupsManager;

// Draws the eye to the buttons of the island's display from time to time: a glint runs over them twice, then
// each jumps.
class LTAnimationsController : public Tracked {
public:
    float GlowTimeSec = 0.5f;   // of one glint
    float NextDelaySec = 15.f;  // from one round of glints to the next

    LTAnimationsController(
        MonotonicTimer& clock, const PopupsManager& popups, std::vector<LTAnimation*> jumps);

    // Plays this animation once, together with a glint: the next one, or a later one if the animation's
    // object can't be seen before.
    void addoneTimeAnimations(LTAnimation& animation);
    void onUIActivationChange();  // the display was shown or hidden: no glint stays half-way

private:
    void startHighlightButtonsTimer();
    void onHighlightButtonsTimer();
    void highlightButtons();
    void onTurnGlowOff();

    MonotonicTimer& m_clock;
    const PopupsManager& m_popups;
    std::vector<Ref<LTAnimation>> m_animations, m_oneTimeAnimations;
    int m_animationCallBackID = -1;
    std::vector<TweenId> m_highlight;  // the animations that run now
};
