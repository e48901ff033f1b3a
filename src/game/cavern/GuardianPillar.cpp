#include "cavern/GuardianPillar.h"

#include "clips/Animation.h"
#include "scene/SceneObject.h"
#include "widgets/Parts.h"

namespace {

constexpr float changesFace = 0.5f;  // the part of his waking up after which a guardian looks awake

// How tall a guardian is while he wakes up: he ducks, changes his face, shoots up and settles.
float stretchAt(float part) {
    constexpr float ducked = 0.88f, up = 1.08f;
    if (part < changesFace) return std::lerp(1.f, ducked, part / changesFace);
    constexpr float highest = 0.75f;
    return part < highest ? std::lerp(ducked, up, (part - changesFace) / (highest - changesFace))
                          : std::lerp(up, 1.f, (part - highest) / (1 - highest));
}

int countAwake(float awake) { return static_cast<int>(std::floor(awake + changesFace)); }

void lift(SceneObject& object, float to) { object.setAnchoredPosition({object.anchoredPosition().x, to}); }

}  // namespace

void GuardianPillar::wake() {
    for (const Ref<SceneObject>& head : heads) m_heights.push_back(head->anchoredPosition().y);
    m_heights.push_back(top->anchoredPosition().y);
    pose();
}

// Poses the guardians when `awake` has changed, with sounds, and opens the chest when all are awake. If a
// clip is shown at its end at once, `awake` jumps: then no sound is played, and the chest stays as it is.
void GuardianPillar::lateFrame() {
    if (awake == m_posed) return;
    constexpr float leap = 0.9f;
    const int before = countAwake(m_posed), now = countAwake(awake);
    const bool seen = m_posed >= 0 && std::abs(awake - m_posed) < leap;
    if (seen && now > before && wakes) wakes->Play();
    if (seen && now < before && sleeps) sleeps->Play();
    const bool all = awake >= static_cast<float>(heads.size());
    if (seen && all && chest) chest->play("Open");
    pose();
}

void GuardianPillar::pose() {
    float lifted = 0;
    for (std::size_t i = 0; i < heads.size(); ++i) {
        SceneObject& head = *heads[i];
        const float part = std::clamp(awake - static_cast<float>(i), 0.f, 1.f), stretch = stretchAt(part);
        lift(head, m_heights[i] + lifted);
        head.setLocalScale({2 - stretch, stretch, 1});
        showPart(head, "Awake", part >= changesFace);
        showPart(head, "Asleep", part < changesFace);
        lifted += (stretch - 1) * (m_heights[i + 1] - m_heights[i]);
    }
    lift(*top, m_heights.back() + lifted);
    m_posed = awake;
}
