#include "meta/MimicFadeParams.h"

#include "scene/Scene.h"

namespace {
void setRenderAlpha(SpriteRenderer& image, float alpha) { image.setColour(image.colour().withAlpha(alpha)); }
}  // namespace

void MimicFadeParams::prepare(const Ref<SpriteRenderer>& image, Ref<SpriteRenderer>& known, int order) const {
    if (image == known) return;
    known = image;
    image->object().setPosition({0, 0, 0});
    image->setOrder(order);
}

void MimicFadeParams::frame() {
    if (!ImageUnder || !ImageTop) return;
    prepare(ImageUnder, m_imageUnder, 0);
    prepare(ImageTop, m_imageTop, 1);
    if (Simulate) {
        Simulate = Stop = false;
        m_playing = true;
        m_elapsedTime = 0;
        setRenderAlpha(*ImageTop, 1);
        setRenderAlpha(*ImageUnder, FadeInDuration > 0 ? 0.f : 1.f);
    }
    if (Stop) {
        Simulate = Stop = m_playing = false;
        setRenderAlpha(*ImageTop, 1);
        setRenderAlpha(*ImageUnder, 1);
    }
    if (!m_playing) return;
    const auto time = static_cast<float>(scene().clock().frame());
    const auto part = [&](float delay, float duration) {
        return std::clamp((m_elapsedTime - delay + time) / duration, 0.f, 1.f);
    };
    if (ImageTop->colour().a > 0 && m_elapsedTime > FadeOutDelay)
        setRenderAlpha(*ImageTop, 1 - part(FadeOutDelay, FadeOutDuration));
    if (ImageUnder->colour().a < 1 && m_elapsedTime > FadeInDelay)
        setRenderAlpha(*ImageUnder, part(FadeInDelay, FadeInDuration));
    m_elapsedTime += time;
    m_playing = ImageTop->colour().a > 0 || ImageUnder->colour().a < 1;
}
