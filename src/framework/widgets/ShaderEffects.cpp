/*
 * Drives shader values and colours from component settings, in two ways. The fades hand a write
 * function to the scene's tweens when they start and need no frame of their own. The glint, the
 * window rectangle and the opacity are written from their frame methods instead. How far a value
 * reaches depends on where it is set: on a shared material, on the world's shared values or on a
 * single renderer.
 */
#include "widgets/ShaderEffects.h"

#include "render/Visuals.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"

void FadeTimes::play(Component& owner, const std::function<void(float)>& write) const {
    Tweens& tweens = owner.scene().tweens();
    // The tweens wait for their delays, so the first value is written at once. A picture that
    // fades in begins at 0, one that just fades out at 1.
    if (fadeIn || fadeOut) write(fadeIn ? 0.f : 1.f);
    if (fadeIn)
        tweens.start(
            {.over = fadeIn_duration, .after = fadeIn_delay, .ease = Ease::outSine, .onUpdate = write},
            &owner);
    // This delay counts from the same moment as the one for fading in. With both fades on, it
    // should be at least fadeIn_delay + fadeIn_duration, 2 seconds with the defaults, or the two
    // tweens write against each other.
    if (fadeOut)
        tweens.start({.from = 1,
                         .to = 0,
                         .over = fadeOut_duration,
                         .after = fadeOut_delay,
                         .ease = Ease::inSine,
                         .onUpdate = write},
            &owner);
}

void UI_FadeInOut::start() {
    if (const auto* image = object().get<Image>()) m_material = image->sharedMaterial();
    play(*this, [this](float alpha) { write(alpha); });
}
void UI_FadeInOut::destroy() {
    // The material is shared, so the last alpha would otherwise stay behind for its other users.
    if (fadeIn || fadeOut) write(fadeIn ? 0.f : 1.f);
}
void UI_FadeInOut::write(float alpha) const {
    if (m_material) m_material->values.set("_Alpha", alpha);
}

void UI_FadeInOutOther::start() {
    const Ref<Image> image = target ? target->get<Image>() : nullptr;
    if (!image) return;
    // The tween belongs to this component, not to the target, so the image is checked again at
    // each write.
    play(*this, [image](float alpha) {
        if (image) image->setColour(image->colour().withAlpha(alpha));
    });
}

void UI_ButtonGlintAnimator::frame() {
    const auto time = static_cast<float>(scene().clock().frame());
    if (m_doGlint) {
        m_progress += time * speed;
        m_doGlint = m_progress >= 0 && m_progress <= 1;
        // With speed -1 the initial 0 falls below 0 in the first frame. Progress becomes 1, and
        // the first sweep from 1 to 0 follows after a rest.
        if (!m_doGlint) m_progress = m_progress < 0 ? 1.f : 0.f;  // where the next glint begins
    } else if ((m_timer += time) >= timeBetweenGlints) {
        m_doGlint = true;
        m_timer = 0;
    }
    if (const auto* image = object().get<Image>(); image && image->sharedMaterial())
        image->sharedMaterial()->values.set("_GlintProgress", std::lerp(minValue, maxValue, m_progress));
}

void UI_RectToShader::frame() {
    const auto* canvas = object().getAbove<Canvas>();
    if (!canvas) return;
    auto& visuals = scene().shared<Visuals>();
    const auto corners = object().worldCorners();
    const glm::vec2 screen(visuals.screen);
    // Corners 0 and 2 lie opposite each other. From x 480 to 1440 on a screen 1920 wide, the place
    // is 0.25 and the width 0.5.
    const glm::vec2 low = canvas->worldToScreen(corners[0]) / screen;
    visuals.values.set("_WindowRect", glm::vec4(low, canvas->worldToScreen(corners[2]) / screen - low));
}

void UI_Thrip_ColorController::start() {
    if (imageRight) imageRight->setColour(colorRight);
    if (imageLeft) imageLeft->setColour(colorLeft);
    if (imageBottom) imageBottom->setColour(colorBottom);
}

void Opacity::frame() {
    auto* renderer = object().get<Renderer>();
    if (renderer && renderer->values().number("_Alpha") != _Alpha) renderer->values().set("_Alpha", _Alpha);
}

void addShaderEffects(ComponentTypes& types) {
    types.add<UI_FadeInOut, UI_FadeInOutOther, UI_ButtonGlintAnimator, UI_RectToShader,
        UI_Thrip_ColorController, Opacity>();
}
