#include "ui/ExitScreen.h"

#include "base/Log.h"
#include "content/OpenPopups.h"
#include "ui/ClickButton.h"
#include "ui/MovingCameraBlocker.h"

void ExitScreens::RemovFromExitScreenZ(const Component& screen) {
    const auto found = std::ranges::find(zStack, &screen, &Ref<Component>::get);
    if (found == zStack.end()) return logDebug("RemovFromExitScreenZ {}", screen.object().name());
    zStack.erase(found);
}

bool ExitScreens::takeEscEvent(const Clock& clock) {
    return clock.frameNumber() - std::exchange(m_postedIn, -2) <= 1;
}

// ---- ExitScreen --------------------------------------------------------------------------------------------------

void ExitScreen::start() {
    if (!specialQuitButton) specialQuitButton = object().get<ClickButton>();
    scene().shared<ExitScreens>().AddToExitScreenZ(*this);
}
void ExitScreen::destroy() { scene().shared<ExitScreens>().RemovFromExitScreenZ(*this); }

void ExitScreen::frame() {
    auto& screens = scene().shared<ExitScreens>();
    if (screens.PeekExitScreenZ() != this) return;
    const bool posted = screens.takeEscEvent(scene().clock());
    if (!posted && !scene().shared<Input>().backWentDown()) return;
    if (screens.paused() || !scene().shared<Presses>().on()) return;
    if (UseQuitPopup)
        screens.askToQuit();
    else if (specialQuitButton)
        specialQuitButton->click();
}

// ---- MainUIController --------------------------------------------------------------------------------------------

void MainUIController::start() {
    scene().shared<ExitScreens>().AddToExitScreenZ(*this);
    scene().shared<MovingCameraBlocker>().Disable();
    m_holdsCamera = true;
}
void MainUIController::destroy() {
    if (!m_holdsCamera) return;
    scene().shared<ExitScreens>().RemovFromExitScreenZ(*this);
    scene().shared<MovingCameraBlocker>().Enable();
}

void MainUIController::frame() {
    if (scene().shared<Input>().backWentDown() && scene().shared<ExitScreens>().PeekExitScreenZ() == this)
        close();
}
void MainUIController::pointerClick(const PressEvent& press) {
    if (press.pressed == &object()) close();
}
void MainUIController::close() { scene().shared<OpenPopups>().ClosePopup(object().name(), object()); }
