/*
 * Shows rays and particle effects over the board and makes objects wiggle or shake. showRays
 * stores a ray for each target; frame then advances m_active_time, from which all rays count their
 * delays, and rebuilds their common mesh, where each ray hits its target once. showDouble and
 * shake don't touch that state: they hand their work to timed objects and tweens.
 */
#include "board_view/ChibiEffector.h"

#include "board_view/ScreenFit.h"
#include "render/Visuals.h"
#include "scene/Motion.h"

#include <algorithm>

namespace {

constexpr float rayLasts = 0.4f;
constexpr float nextRayAfter = 0.02f;
constexpr float aboveBoard = -10;
constexpr Seconds particlesLast = 2;

// How much of its full length a ray has after `part` of its time: it shoots out, stays, and withdraws
// its tip.
float reach(float part) {
    // At part 0.1, out is 0.5 and the reach 0.75; at 0.9, back is 0.5 and the reach 0.75 again.
    if (part < 0.2f) {
        const float out = part / 0.2f;
        return out * (2 - out);
    }
    const float back = std::max(part - 0.8f, 0.f) / 0.2f;
    return 1 - back * back;
}

void wiggle(SceneObject& object) {
    constexpr float angle = 20;
    constexpr Seconds once = 0.05;
    // An object that is already in motion is left alone: its present angle may be a tilted one,
    // and would be taken for the straight one.
    if (object.scene()->tweens().anyOf(object)) return;
    const float straight = object.localAngles().z;
    const float angles[] = {straight + angle, straight - angle, straight + angle, straight};
    for (int i = 0; i < 4; ++i) turnTo(object, {0, 0, angles[i]}, {.over = once, .after = once * i});
}

}  // namespace

void ChibiEffector::wake() { m_scale = Quorb::effectScale(scene().shared<Visuals>().screen); }

void ChibiEffector::makeEffect(const Asset<Template>& effect, const glm::vec3& at, Seconds lasts) {
    if (!effect) return;
    SceneObject& made = scene().instantiate(*effect, &object());
    made.setPosition(at);
    made.setLocalScale(made.localScale() * m_scale);
    made.destroyAfter(lasts);
}

// ---- Rays ---------------------------------------------------------------------------------------

void ChibiEffector::showRays(const glm::vec3& from, std::vector<Target> targets) {
    m_from = {from.x, from.y, aboveBoard};
    m_active_time = 0;
    // Rays still under way are dropped, even if they haven't hit yet.
    m_rays_effects.clear();
    for (Target& target : targets) {
        // Counted before the ray is added, so the delays are 0, 0.02, 0.04 and so on.
        const float delay = nextRayAfter * static_cast<float>(m_rays_effects.size());
        m_rays_effects.push_back({std::move(target), delay});
    }
    makeEffect(StartParticle, m_from, particlesLast);
}

void ChibiEffector::frame() {
    if (m_rays_effects.empty()) return;
    m_active_time += static_cast<float>(scene().clock().frame());
    if (m_active_time > m_rays_effects.back().start_delay + nextRayAfter + rayLasts) {
        m_rays_effects.clear();
        makeEffect(EndParticle, m_from, particlesLast);
    }
    // Has to run right after the rays were cleared too, because that empties the mesh. From the
    // next frame on, the early return would leave the last rays standing.
    CreateEffectGeometry();
}

void ChibiEffector::CreateEffectGeometry() {
    Mesh& mesh = object().need<MeshRenderer>().mesh();
    mesh.vertices.clear();
    mesh.triangles.clear();
    for (std::size_t i = 0; i < m_rays_effects.size(); ++i) {
        RayData& ray = m_rays_effects[i];
        const float part = std::clamp((m_active_time - ray.start_delay) / rayLasts, 0.f, 1.f);
        const glm::vec3 way = glm::vec3(ray.target.at.x, ray.target.at.y, aboveBoard) - m_from;
        const glm::vec3 tip = m_from + way * reach(part);
        const float length = glm::length(tip - m_from);
        // At right angles to the ray within the board's plane; added on both sides, it makes the
        // ray twice EffectWidth wide.
        const glm::vec3 side = glm::normalize(glm::vec3(way.y, -way.x, 0)) * EffectWidth;
        // The reach is 1 while part lies between 0.2 and 0.8, so at half-time the tip rests on the
        // target.
        if (part > 0.5f) hit(ray, tip);

        const auto base = static_cast<std::uint16_t>(mesh.vertices.size());
        const VertexColour colour{static_cast<std::uint8_t>(i * 40 % 255),
            static_cast<std::uint8_t>(static_cast<int>(m_active_time * 100) % 255), 0, 255};
        const auto add = [&](const glm::vec3& at, glm::vec2 uv, float along) {
            mesh.vertices.push_back({object().toLocal(at), {0, 0, 1}, uv, {uv.x, along}, colour});
        };
        // The first pair measures from the start of the ray, the second is tied to its tip: with a
        // length of 3 it runs from -2 to 1.
        add(m_from - side, {0, 0}, 1 - length);
        add(tip - side, {0, length}, 1);
        add(tip + side, {1, length}, 1);
        add(m_from + side, {1, 0}, 1 - length);
        for (const int corner : {0, 1, 2, 2, 3, 0})
            mesh.triangles.push_back(static_cast<std::uint16_t>(base + corner));
    }
    mesh.recomputeBounds();
}

void ChibiEffector::hit(RayData& ray, const glm::vec3& tip) {
    // part stays above 0.5 in later frames, so the flag lets only the first call through.
    if (std::exchange(ray.hits, true)) return;
    makeEffect(RayParticle, tip, particlesLast);
    for (const Ref<SceneObject>& object : ray.target.wiggles)
        if (object) wiggle(*object);
}

// ---- Two chibis ---------------------------------------------------------------------------------

void ChibiEffector::showDouble(const glm::vec3& tapped, const glm::vec3& chibi) {
    constexpr Seconds centreLasts = 1.1, waveLasts = 3;
    const glm::vec3 middle = (tapped + chibi) / 2.f;
    const glm::vec3 at{middle.x, middle.y, aboveBoard};
    // Two places that lie diagonally get the horizontal effect as well.
    const bool inOneColumn = std::abs(tapped.x - chibi.x) < 0.01f;
    makeEffect(inOneColumn ? VerticalSuperEffect : HorizontalSuperEffect, at, centreLasts);
    makeEffect(ShockwaveSuperEffect, at, waveLasts);
}

// Pushes an object away from the centre and back. The nearest objects move first and longest.
void ChibiEffector::shake(SceneObject& object, const glm::vec3& centre) {
    if (object.scene()->tweens().anyOf(object)) return;
    const glm::vec3 place = object.position();
    const glm::vec2 way = glm::vec2(place) - glm::vec2(centre);
    const float square = glm::dot(way, way);
    // At the centre itself there is no direction to normalize.
    if (square < 1e-4f) return;
    // At a distance of 2 the square is 4: the object sets off after 0.82 seconds and takes 0.365
    // each way. From a distance of 10 on, each way takes 0.125.
    const Seconds half = (std::max(0.f, 0.5f - 0.005f * square) + 0.25f) / 2;
    const Seconds after = 0.8f + 0.005f * square;
    moveTo(object, place + glm::vec3(glm::normalize(way), 0),
        {.over = half, .after = after, .ease = Ease::outQuad});
    moveTo(object, place, {.over = half, .after = after + half, .ease = Ease::inQuad});
}
