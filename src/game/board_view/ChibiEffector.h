#pragma once

#include "render/MeshRenderer.h"
#include "scene/Template.h"

#include <vector>

// Shows what a chibi does: it sends a ray to each of its tiles, one after another. Two chibis together shake
// the board instead. The board stands still during the effect. At the end the board's view tells the
// chibi's activator.
class ChibiEffector : public Component {
public:
    struct Target {
        glm::vec3 at;
        std::vector<Ref<SceneObject>> wiggles;
    };
    void showRays(const glm::vec3& from, std::vector<Target> targets);
    void showDouble(const glm::vec3& tapped, const glm::vec3& chibi);
    static void shake(SceneObject& object, const glm::vec3& centre);

    RECORD(ChibiEffector, EffectWidth, StartParticle, RayParticle, EndParticle, HorizontalSuperEffect,
        VerticalSuperEffect, ShockwaveSuperEffect)

protected:
    void wake() override;
    void frame() override;

private:
    struct RayData {
        Target target;
        float start_delay = 0;
        bool hits = false;  // whether the ray's tip has reached its tile
    };
    void CreateEffectGeometry();
    void hit(RayData& ray, const glm::vec3& tip);
    void makeEffect(const Asset<Template>& effect, const glm::vec3& at, Seconds lasts);

    float EffectWidth = 0.15f;  // half of a ray's width
    Asset<Template> StartParticle, RayParticle, EndParticle;
    Asset<Template> HorizontalSuperEffect, VerticalSuperEffect, ShockwaveSuperEffect;
    std::vector<RayData> m_rays_effects;
    glm::vec3 m_from{0, 0, 0};
    float m_active_time = 0;
    float m_scale = 1;  // of the effects, as the board's: it stays when the window changes
};
