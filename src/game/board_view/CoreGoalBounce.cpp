#include "board_view/CoreGoalBounce.h"

#include "scene/Motion.h"

void CoreGoalBounce::Bounce() {
    struct Stage {
        glm::vec3 scale;
        float from, over;  // the stage's beginning and length, as parts of `bounceTime`
        Ease ease;
    };
    const Stage stages[] = {
        {{0.4f * (1 + bounceScaleUp), bounceScaleUp, 1}, 0, 0.3f, Ease::outSine},
        {{bounceScaleUp, 0.8f, 1}, 0.3f, 0.5f, Ease::inOutSine},
        {{1, 1, 1}, 0.8f, 0.2f, Ease::outSine},
    };
    for (std::size_t i = 0; i < m_stages.size(); ++i) {
        const Stage& stage = stages[i];
        scene().tweens().cancel(m_stages[i]);
        m_stages[i] = scaleTo(object(), stage.scale,
            {.over = stage.over * bounceTime, .after = stage.from * bounceTime, .ease = stage.ease});
    }
    if (!thisParticleSystem || std::exchange(m_particlesStarted, true)) return;
    thisParticleSystem->setActive(true);
    scene().tweens().call(
        killParticlesAfter,
        [particles = thisParticleSystem] {
            if (particles) particles->setActive(false);
        },
        this);
}
