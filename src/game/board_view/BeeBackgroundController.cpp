/*
 * Turns the picture of one path cell to fit the way and, once DestroyIt was called, lowers its
 * opacity frame by frame until the object destroys itself.
 */
#include "board_view/BeeBackgroundController.h"

#include "scene/Scene.h"

#include <algorithm>
#include <cmath>

void BeeBackgroundController::SetPathRotation(std::string_view angles) {
    int start = 0, end = 0;
    if (std::sscanf(std::string(angles).c_str(), "%d %d", &start, &end) != 2) return;
    const int turn = (end - start + 720) % 360;
    object().need<SpriteRenderer>().setSprite(turn == 0 ? path1 : path2);
    // A turn the other way is the same picture a quarter further: "180 90" gives turn 270 and the
    // angle 270.
    object().setLocalAngles({0, 0, static_cast<float>(turn == 270 ? start + 90 : start)});
}

// Taking the smaller value keeps a fading cell from growing brighter.
void BeeBackgroundController::SetThisLast() { setAlpha(std::min(m_alpha, 0.6f)); }
void BeeBackgroundController::DestroyIt() { m_doDestroy = true; }

void BeeBackgroundController::frame() {
    constexpr float fadesBy = 1.5f;  // opacity lost in a second
    if (!m_doDestroy) return;
    setAlpha(m_alpha - fadesBy * static_cast<float>(scene().clock().frame()));
    if (m_alpha <= 0) object().destroy();
}

void BeeBackgroundController::setAlpha(float alpha) {
    m_alpha = std::max(alpha, 0.f);
    auto& picture = object().need<SpriteRenderer>();
    picture.setColour(picture.colour().withAlpha(m_alpha));
}
