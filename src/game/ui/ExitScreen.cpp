/*
 * Lets the back key reach only the topmost of the open screens. Screens put themselves on a shared
 * stack when they start and leave it when they are destroyed. In each frame a screen acts only if
 * it is on top: an ExitScreen asks whether to quit or clicks its button, and a MainUIController
 * closes its popup.
 */
#include "ui/ExitScreen.h"

#include "Engine.h"
#include "app/Game.h"
#include "base/Log.h"
#include "meta/MetaGame.h"
#include "ui/ClickButton.h"
#include "ui/OpenPopups.h"
#include "ui/QuitPopup.h"

void ExitScreens::RemovFromExitScreenZ(const Component& screen) {
    const auto found = std::ranges::find(zStack, &screen, &Ref<Component>::get);
    // A screen may be destroyed before its start put it on the stack, so a missing one is only
    // logged.
    if (found == zStack.end()) return logDebug("RemovFromExitScreenZ {}", screen.object().name());
    zStack.erase(found);
}

bool ExitScreens::takeEscEvent(const Clock& clock) {
    // An event counts in the frame of its posting and the next: posted in 7, it is taken in 7 or
    // 8, but not in 9. Asking uses it up, and -2 is too old even in frame 0.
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
    // Taken before the checks below, so an event posted while they forbid quitting is dropped and
    // not kept for later.
    const bool posted = screens.takeEscEvent(scene().clock());
    if (!posted && !scene().shared<Input>().backWentDown()) return;
    const Game* game = Game::instance;
    const MetaGame* island = game ? game->metaGameManager.get() : nullptr;
    if ((island && island->IsNeedToPlayFirstCinema()) || screens.paused() || !scene().shared<Presses>().on()) return;
    if (UseQuitPopup)
        askToQuit();
    else if (specialQuitButton)
        specialQuitButton->click();
}

void ExitScreen::askToQuit() {
    using enum QuitPopupResultEventArg::Action;
    Game& game = *Game::instance;
    if (auto* popup =
            m_quitPopup.make<QuitPopup>({{Yes, [&game] { game.engine.close(); }}, {No}}, game.assetManager))
        popup->Show();
}

// ---- MainUIController --------------------------------------------------------------------------------------------

void MainUIController::start() {
    scene().shared<ExitScreens>().AddToExitScreenZ(*this);
    MovingCameraBlocker::Disable();
    m_holdsCamera = true;
}
void MainUIController::destroy() {
    // Without a start there was no Disable, and an Enable here would be one too many.
    if (!m_holdsCamera) return;
    scene().shared<ExitScreens>().RemovFromExitScreenZ(*this);
    MovingCameraBlocker::Enable();
}

void MainUIController::frame() {
    if (scene().shared<Input>().backWentDown() && scene().shared<ExitScreens>().PeekExitScreenZ() == this)
        close();
}
void MainUIController::pointerClick(const PressEvent& press) {
    // Presses on objects below this one don't close it.
    if (press.pressed == &object()) close();
}
void MainUIController::close() { scene().shared<OpenPopups>().ClosePopup(object().name(), object()); }
