#include "popups/FlyingMessage.h"

#include "popups/ExitScreen.h"
#include "popups/PopupsManager.h"
#include "scene/Scene.h"
#include "ui/Canvas.h"
#include "ui/Image.h"
#include "ui/InputField.h"
#include "ui/Toggle.h"
#include "widgets/HorizontalScrollPages.h"

void FlyingMessage::pointerClick(const PressEvent& /*press*/) {
    scene().shared<PopupsManager>().HideFlyingMessage();
}

bool FlyingMessage::admits(const glm::vec3& world) const {
    const CanvasPart& picture = *object().get<Image>();
    if (!picture.isHit(world)) return true;
    const Canvas& own = *object().getAbove<Canvas>();
    for (const Canvas* canvas : Canvas::all(scene())) {
        SceneObject* const hit = canvas == &own ? nullptr : canvas->hit(own.worldToScreen(world));
        if (!hit) continue;
        const SceneObject* const pressed = Presses::clickedBy(hit);
        return !pressed || !(pressed->get<InputField>() || pressed->get<Toggle>());
    }
    return true;
}

FlyingMessage::Place FlyingMessage::below() const {
    const Component* const screen = scene().shared<ExitScreens>().PeekExitScreenZ(scene());
    const Canvas* const canvas = screen ? screen->object().getAbove<Canvas>() : nullptr;
    const auto* pages = canvas ? canvas->object().getBelow<HorizontalScrollPages>() : nullptr;
    return {screen, pages ? pages->GetCurrentPage() : 0};
}

bool FlyingMessage::isTappedThrough() const {
    const Canvas& canvas = *object().getAbove<Canvas>();
    return std::ranges::any_of(scene().shared<Input>().touches(), [&](const Touch& touch) {
        return touch.phase == TouchPhase::began && !admits(canvas.screenToWorld(touch.at));
    });
}

void FlyingMessage::start() { m_below = below(); }

void FlyingMessage::frame() {
    constexpr Seconds answers = 0.5;  // what has changed so soon after a touch, the player has changed
    const Input& input = scene().shared<Input>();
    const Seconds now = scene().clock().real();
    if (!input.touches().empty() || input.backWentDown()) m_touched = now;
    const Place place = below();
    const bool changes = std::exchange(m_below, place) != place;
    if ((changes && now - m_touched < answers) || isTappedThrough())
        scene().shared<PopupsManager>().HideFlyingMessage();
}
