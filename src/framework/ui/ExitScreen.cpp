#include "ui/ExitScreen.h"

#include "base/Log.h"
#include "content/CanvasSetup.h"
#include "content/OpenPopups.h"
#include "ui/ButtonForwarder.h"
#include "ui/Canvas.h"
#include "ui/ClickButton.h"
#include "ui/HastyTaps.h"
#include "ui/MovingCameraBlocker.h"
#include "ui/PopupController.h"

void ExitScreens::RemovFromExitScreenZ(const Component& screen) {
    const auto found = std::ranges::find(m_zStack, &screen, &Ref<Component>::get);
    if (found == m_zStack.end()) return logDebug("RemovFromExitScreenZ {}", screen.object().name());
    m_zStack.erase(found);
}

bool ExitScreens::takeEscEvent(const Clock& clock) {
    return clock.frameNumber() - std::exchange(m_postedIn, -2) <= 1;
}

// ---- ExitScreen --------------------------------------------------------------------------------------------------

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
    const bool isPopup =
        canvas && (canvas->sortingLayer() == POPUPS_LAYER || canvas->sortingLayer() == OVER_POPUPS_LAYER);
    const bool asks = isPopup && popup.get<ButtonForwarder>();
    if (!asks || popup.get<MainUIController>() || (closes && closes->AutoDestroy)) return {};
    const std::vector<ExitScreen*> screens = popup.getAllBelow<ExitScreen>();
    if (screens.empty())
        return "has buttons, but no ExitScreen: the back key would answer whatever lies behind it";
    for (const ExitScreen* screen : screens)
        if (!screen->UseQuitPopup && !screen->mustBeAnswered && !screen->wayOut())
            return "doesn't say which of its buttons the back key presses: name it in 'exit'";
    return {};
}

// At once: the key may go down in the very frame in which it opens, and isn't meant for what is now behind it.
void ExitScreen::wake() { scene().shared<ExitScreens>().AddToExitScreenZ(*this); }
void ExitScreen::start() {
    if (!specialQuitButton) specialQuitButton = wayOut();
}
void ExitScreen::destroy() { scene().shared<ExitScreens>().RemovFromExitScreenZ(*this); }

void ExitScreen::frame() {
    auto& screens = scene().shared<ExitScreens>();
    if (screens.PeekExitScreenZ() != this) return;
    const bool posted = screens.takeEscEvent(scene().clock());
    if (!posted && !scene().shared<Input>().backWentDown()) return;
    if (screens.paused() || !scene().shared<Presses>().on()) return;
    if (mustBeAnswered || !scene().shared<HastyTaps>().keyCounts(object())) return;
    if (ClickButton* back = stepBack ? stepBack() : nullptr)
        back->click();
    else if (UseQuitPopup)
        screens.askToQuit();
    else if (specialQuitButton && specialQuitButton->active())
        specialQuitButton->click();
}

// ---- MainUIController --------------------------------------------------------------------------------------------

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
    if (scene().shared<Input>().backWentDown() && scene().shared<ExitScreens>().PeekExitScreenZ() == this &&
        scene().shared<HastyTaps>().keyCounts(object()))
        close();
}
// Beside: on the popup's own object, or on a shade that covers the screen behind its panel.
void MainUIController::pointerClick(const PressEvent& press) {
    const SceneObject* pressed = press.pressed.get();
    if (!pressed) return;
    const Anchors& anchors = pressed->anchors();
    const bool shade =
        pressed->parent() == &object() && anchors.min == glm::vec2(0, 0) && anchors.max == glm::vec2(1, 1);
    if (pressed == &object() || shade) close();
}
void MainUIController::close() { scene().shared<OpenPopups>().ClosePopup(object().name(), object()); }
