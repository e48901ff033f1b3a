/*
 * Crossfades changed tiles as one batch. AddItem collects them, Start resets the clock and
 * prepares the pictures, Update sets the alphas from the elapsed time, and Clear ends the batch.
 * Objects that are gone by then are skipped.
 */
#include "board_view/InOutFadingTransitionCtrl.h"

#include "render/SpriteRenderer.h"

#include <algorithm>

namespace {

constexpr glm::vec3 justInFront{0, 0, -0.001f};

void setAlpha(const SceneObject* object, float alpha) {
    if (!object) return;
    for (SpriteRenderer* picture : object->getAllBelow<SpriteRenderer>())
        picture->setColour(picture->colour().withAlpha(alpha));
}

// Progress from 0 to 1: with a delay of 0.1 and a duration of 0.2, an elapsed 0.2 gives 0.5. A
// duration of 0 counts as finished at once, whatever the delay, and avoids a division by zero.
float part(float elapsed, float delay, float duration) {
    return duration > 0 ? std::clamp((elapsed - delay) / duration, 0.f, 1.f) : 1;
}

}  // namespace

void InOutFadingTransitionCtrl::AddItem(SceneObject* fadeOut, SceneObject* fadeIn, SceneObject* fadeInIcon) {
    m_items.push_back({fadeOut, fadeIn, fadeInIcon});
}

void InOutFadingTransitionCtrl::Start() {
    m_elapsedTime = 0;
    m_running = !m_items.empty();
    for (const Item& item : m_items) {
        setAlpha(item.icon.get(), 0);
        if (!item.fadeOut || !item.fadeIn) continue;
        // As a child of the new picture, the old one follows the tile if it moves during the fade.
        item.fadeOut->setParent(item.fadeIn.get());
        item.fadeOut->setLocalPosition(justInFront);
    }
}

void InOutFadingTransitionCtrl::Update(float deltaTime) {
    m_elapsedTime += deltaTime;
    const float in = part(m_elapsedTime, m_settings.FadeInDelayIcon, m_settings.FadeInDurationIcon);
    const float out = part(m_elapsedTime, m_settings.FadeOutDelay, m_settings.FadeOutDuration);
    for (const Item& item : m_items) {
        setAlpha(item.icon.get(), in);
        setAlpha(item.fadeOut.get(), 1 - out);
    }
    if (in >= 1 && out >= 1) Clear();
}

// Ends the change of colour at once. An old picture is removed even if the tile's new picture is gone.
void InOutFadingTransitionCtrl::Clear() {
    for (const Item& item : m_items) {
        setAlpha(item.icon.get(), 1);
        if (item.fadeOut) item.fadeOut->destroy();
    }
    m_items.clear();
    m_running = false;
}
