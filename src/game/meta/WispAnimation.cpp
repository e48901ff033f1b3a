/*
 * Bobs the parts of a wisp around the places noted at the start, not from where the last frame
 * left them, so they can't drift away. One random offset shifts both the bobbing and the circling,
 * while the blink runs on two countdowns of its own. Parts that aren't set are left out.
 */
#include "meta/WispAnimation.h"

#include "base/Random.h"
#include "render/MeshRenderer.h"
#include "scene/Scene.h"

#include <cmath>

void WispAnimation::start() {
    LooseRandom random;
    if (glow) glow_startPos = glow->localPosition();
    if (body) body_startPos = body->localPosition();
    if (eyes) {
        eyes_startPos = eyes->localPosition();
        eyes_startScale = eyes->localScale();
    }
    offset = random.range(0.f, 100.f);
    curBlinkTime = blinkTime;
    curBlinkDelay = blinkDelay + random.range(-5.f, 5.f);
}

void WispAnimation::frame() {
    const auto now = static_cast<float>(scene().clock().game());
    const auto frame = static_cast<float>(scene().clock().frame());
    const auto bob = [](const Ref<SceneObject>& part, const glm::vec3& from, float height, float phase) {
        if (part) part->setLocalPosition({from.x, from.y + height * std::sin(phase), from.z});
    };
    // The phase grows by 2 a second, so the body runs 0.125 seconds ahead of the glow and the eyes
    // 0.375.
    const float phase = 2 * now + offset;
    bob(glow, glow_startPos, 0.03f, phase);
    bob(body, body_startPos, 0.05f, phase + 0.25f);
    bob(eyes, eyes_startPos, 0.05f, phase + 0.75f);
    if (rocksGroup) rocksGroup->setLocalAngles({0, 0, (now + offset) * 20});
    // Each frame turns the last rotation further, so it's normalized to keep rounding errors from
    // adding up.
    for (const Ref<SceneObject>& rock : {rock1, rock2, rock3, rock4})
        if (rock)
            rock->setLocalRotation(glm::normalize(rock->localRotation() * rotationFrom({30 * frame, 0, 0})));
    if (eyes) moveEyelids(frame);
}

void WispAnimation::moveEyelids(float frame) {
    if (blink) {
        eyes->setLocalScale(
            {eyes_startScale.x, eyes_startScale.y * std::cos(curBlinkTime), eyes_startScale.z});
        // Counts down to 0, where the cosine is 1, so a blink ends with open eyes.
        curBlinkTime -= 3 * frame;
        if (curBlinkTime > 0) return;
        blink = false;
        curBlinkTime = blinkTime;
    } else {
        curBlinkDelay -= frame;
        if (curBlinkDelay > 0) return;
        blink = true;
        curBlinkDelay = blinkDelay;
    }
}

void WispAnimation2::start() {
    offset = static_cast<std::uint8_t>(LooseRandom().range(0.f, 255.f));
    if (auto* renderer = object().get<MeshRenderer>())
        for (Vertex& vertex : renderer->mesh().vertices) vertex.colour = {offset, 0, 0, 0};
}
