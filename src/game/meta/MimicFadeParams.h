#pragma once

#include "render/SpriteRenderer.h"
#include "scene/ComponentType.h"

// Cross-fades two pictures: the one on top fades out, the one under it fades in. `Simulate` starts
// that, `Stop` ends it.
class MimicFadeParams : public Component {
public:
    bool Simulate = false, Stop = false;
    float FadeInDuration = 0.2f, FadeOutDuration = 1.5f;
    float FadeInDelay = 0.3f, FadeOutDelay = 0;
    Ref<SpriteRenderer> ImageUnder, ImageTop;

    RECORD(MimicFadeParams, Simulate, Stop, FadeInDuration, FadeOutDuration, FadeInDelay, FadeOutDelay,
        ImageUnder, ImageTop)

protected:
    void frame() override;

private:
    void prepare(const Ref<SpriteRenderer>& image, Ref<SpriteRenderer>& known, int order) const;
    Ref<SpriteRenderer> m_imageUnder, m_imageTop;  // the pictures that were prepared last
    bool m_playing = false;
    float m_elapsedTime = 0;
};
