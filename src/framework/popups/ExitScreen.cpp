#include "popups/ExitScreen.h"

#include "base/Log.h"
#include "content/CanvasSetup.h"
#include "content/OpenPopups.h"
#include "popups/ButtonForwarder.h"
#include "popups/MovingCameraBlocker.h"
#include "popups/PopupController.h"
#include "render/Visuals.h"
#include "ui/Canvas.h"
#include "ui/HastyTaps.h"
#include "widgets/ClickButton.h"

namespace {

bool isPopup(const Canvas& canvas) {
    return canvas.sortingLayer() == POPUPS_LAYER || canvas.sortingLayer() == OVER_POPUPS_LAYER;
}

}  // namespace

void ExitScreens::RemovFromExitScreenZ(const Component& screen) {
    const auto found = std::ranges::find(m_zStack, &screen, &Ref<Component>::get);
    if (found == m_zStack.end()) return logDebug("RemovFromExitScreenZ {}", screen.object().name());
    m_zStack.erase(found);
}

Component* ExitScreens::PeekExitScreenZ(Scene& scene) const {
    const glm::vec2 middle = glm::vec2(scene.shared<Visuals>().screen) / 2.f;
    for (const Canvas* canvas : Canvas::all(scene)) {
        if (&canvas->outermost() != canvas) continue;
        const auto liesThere = [canvas](const Ref<Component>& screen) {
            const Canvas* own = screen && screen->active() ? screen->object().getAbove<Canvas>() : nullptr;
            return own && &own->outermost() == canvas;
        };
        const auto last = std::find_if(m_zStack.rbegin(), m_zStack.rend(), liesThere);
        if (last != m_zStack.rend()) return last->get();
        if (isPopup(*canvas) && canvas->hit(middle)) return nullptr;
    }
    return nullptr;
}

bool ExitScreens::isAsked(Scene& scene) const {
    return scene.clock().frameNumber() - m_postedIn <= 1 || scene.shared<Input>().backWentDown();
}

// ---- ExitScreen ---------------------------------------------------------------------------------

ClickButton* ExitScreen::wayOut() const {
    if (specialQuitButton) return specialQuitButton.get();
    if (auto* beside = object().get<ClickButton>()) return beside;
    const std::vector<ClickButton*> buttons = object().getAllBelow<ClickButton>();
    const auto named = std::ranges::find_if(
        buttons, [](const ClickButton* button) { return button->object().name() == "ButtonClose"; });
    if (named != buttons.end()) return *named;
    return buttons.size() == 1 ? buttons.front() : nullptr;
}

std::string ExitScreen::faultOf(const SceneObject& popup) {
    const auto* canvas = popup.get<Canvas>();
    const auto* closes = popup.get<PopupController>();
    const bool asks = canvas && isPopup(*canvas) && popup.get<ButtonForwarder>();
    if (!asks || popup.get<MainUIController>() || (closes && closes->AutoDestroy)) return {};
    const std::vector<ExitScreen*> screens = popup.getAllBelow<ExitScreen>();
    if (screens.empty()) return "has buttons, but no ExitScreen: the back key would do nothing there";
    for (const ExitScreen* screen : screens)
        if (!screen->UseQuitPopup && !screen->mustBeAnswered && !screen->wayOut())
            return "doesn't say which of its buttons the back key presses: name it in 'exit'";
    return {};
}

// Joins the screens that answer the back key at once, not in start(). The key may be pressed in the very
// frame in which this screen opens, and the screen behind must not answer that press.
void ExitScreen::wake() { scene().shared<ExitScreens>().AddToExitScreenZ(*this); }
void ExitScreen::enable() { m_shownIn = scene().clock().frameNumber(); }
void ExitScreen::start() {
    if (!specialQuitButton) specialQuitButton = wayOut();
}
void ExitScreen::destroy() { scene().shared<ExitScreens>().RemovFromExitScreenZ(*this); }

void ExitScreen::frame() {
    auto& screens = scene().shared<ExitScreens>();
    if (!screens.isAsked(scene()) || screens.PeekExitScreenZ(scene()) != this) return;
    screens.answered();
    // Where the frame in which a screen came took long, the key was pressed before anybody could see it.
    constexpr Seconds isLong = 0.1;
    if (scene().clock().frameNumber() - m_shownIn <= 1 && scene().clock().realFrame() > isLong) return;
    if (screens.paused() || !scene().shared<Presses>().on()) return;
    if (mustBeAnswered || !scene().shared<HastyTaps>().keyCounts(object())) return;
    if (ClickButton* back = stepBack ? stepBack() : nullptr)
        back->click();
    else if (UseQuitPopup)
        screens.askToQuit();
    else if (specialQuitButton && specialQuitButton->active())
        specialQuitButton->click();
}

// ---- MainUIController ---------------------------------------------------------------------------

void MainUIController::wake() { scene().shared<ExitScreens>().AddToExitScreenZ(*this); }
void MainUIController::start() {
    scene().shared<MovingCameraBlocker>().Disable();
    m_holdsCamera = true;
}
void MainUIController::destroy() {
    scene().shared<ExitScreens>().RemovFromExitScreenZ(*this);
    if (m_holdsCamera) scene().shared<MovingCameraBlocker>().Enable();
}

void MainUIController::frame() {
    if (scene().shared<Input>().backWentDown() &&
        scene().shared<ExitScreens>().PeekExitScreenZ(scene()) == this &&
        scene().shared<HastyTaps>().keyCounts(object()))
        close();
}
// Closes the popup at a click beside its panel: on the popup's own object, or on a shade that covers
// the screen.
void MainUIController::pointerClick(const PressEvent& press) {
    const SceneObject* pressed = press.pressed.get();
    if (!pressed) return;
    const Anchors& anchors = pressed->anchors();
    const bool shade =
        pressed->parent() == &object() && anchors.min == glm::vec2(0, 0) && anchors.max == glm::vec2(1, 1);
    if (pressed == &object() || shade) close();
}
void MainUIController::close() { scene().shared<OpenPopups>().ClosePopup(object().name(), object()); }
