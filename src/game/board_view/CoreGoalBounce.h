#pragma once

#include "scene/ComponentType.h"
#include "time/Tweens.h"

#include <array>

// A goal's picture jumps when a piece arrives, and sparkles at the first one.
class CoreGoalBounce : public Component {
public:
    void Bounce();

    RECORD(CoreGoalBounce, bounceTime, bounceScaleUp, thisParticleSystem, killParticlesAfter)

private:
    float bounceTime = 0.3f;
    float bounceScaleUp = 1.4f;
    Ref<SceneObject> thisParticleSystem;
    float killParticlesAfter = 1.5f;
    bool m_particlesStarted = false;
    std::array<TweenId, 3> m_stages{noTween, noTween, noTween};
};
