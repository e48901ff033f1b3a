#include "meta/LTAnimationsController.h"

#include "player/MonotonicTimer.h"
#include "popups/PopupsManager.h"
#include "render/Material.h"
#include "ui/Image.h"

namespace {

// The glint runs over a button twice. These are the values for its shader.
struct Sweep {
    float from, to;
} constexpr sweeps[] = {{1.47f, 1.1f}, {2.64f, 2.2f}};

void setGlint(const LTAnimation& jump, float progress) {
    if (const auto* image = jump.object().get<Image>(); image && image->sharedMaterial())
        image->sharedMaterial()->values.set("_GlintProgress", progress);
}

bool seen(const Ref<LTAnimation>& animation) {
    return animation && animation->enabled() && animation->object().active();
}

}  // namespace

LTAnimationsController::LTAnimationsController(
    MonotonicTimer& clock, const PopupsManager& popups, std::vector<LTAnimation*> jumps)
    : m_clock(clock), m_popups(popups), m_animations(jumps.begin(), jumps.end()) {}

void LTAnimationsController::addoneTimeAnimations(LTAnimation& animation) {
    m_oneTimeAnimations.emplace_back(&animation);
}

void LTAnimationsController::onUIActivationChange() {
    for (const TweenId id : std::exchange(m_highlight, {})) m_clock.scene().tweens().cancel(id);
    onTurnGlowOff();
    startHighlightButtonsTimer();
}

void LTAnimationsController::startHighlightButtonsTimer() {
    if (m_animationCallBackID != MonotonicTimer::UNDEFINED_ID) return;
    const float scale = m_clock.scene().clock().timeScale();
    m_animationCallBackID =
        m_clock.callAfter(*this, NextDelaySec / scale, [this] { onHighlightButtonsTimer(); });
}

void LTAnimationsController::onHighlightButtonsTimer() {
    if (m_popups.IsEmpty()) highlightButtons();
    m_animationCallBackID = MonotonicTimer::UNDEFINED_ID;
    startHighlightButtonsTimer();
}

void LTAnimationsController::highlightButtons() {
    Tweens& tweens = m_clock.scene().tweens();
    if (std::ranges::none_of(m_highlight, [&](TweenId id) { return tweens.running(id); })) {
        m_highlight.clear();
        for (const Ref<LTAnimation>& jump : m_animations) {
            if (!seen(jump)) continue;
            Seconds after = 0;
            for (const Sweep& sweep : sweeps) {
                m_highlight.push_back(
                    tweens.start({.from = sweep.from,
                                     .to = sweep.to,
                                     .over = GlowTimeSec,
                                     .after = after,
                                     .onUpdate = [jump](float now) { setGlint(*jump, now); }},
                        jump.get()));
                after += GlowTimeSec;
            }
            m_highlight.push_back(tweens.call(
                after + 0.1, [jump] { jump->LTPlayById(jump->id); }, jump.get()));
        }
    }
    std::erase_if(m_oneTimeAnimations, [](const Ref<LTAnimation>& once) {
        if (seen(once)) once->LTPlayById(once->id);
        return !once || seen(once);
    });
}

void LTAnimationsController::onTurnGlowOff() {
    for (const Ref<LTAnimation>& jump : m_animations)
        if (jump) setGlint(*jump, 0);
}
