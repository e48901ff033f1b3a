/*
 * Turns messages about the Google connection into calls on its manager and the back key into
 * input, then hands every message, known or not, to the host's OnMessage().
 */
#include "start/HostActivityEventListener.h"

#include "input/Input.h"
#include "platform/DeviceServices.h"
#include "popups/ExitScreen.h"
#include "scene/Scene.h"

void HostActivityEventListener::receive(std::string_view message, const std::string& text) {
    const DeviceServices& services = scene().shared<DeviceServices>();
    GoogleManager& google = *services.googleManager;
    if (message == "GoogleConnectionSucc") google.SetSignIn(true);
    if (message == "GoogleConnectionFail") google.SetSignIn(false);
    if (message == "GoogleDisconnect") google.Disconnect();
    if (message == "RespondToBackKey") respondToBackKey();
    // Comes last, so whoever hears of the message there finds the Google manager already told.
    services.host->OnMessage(message, text);
}

// The back key ends the player's typing; when he doesn't type, the topmost screen answers.
void HostActivityEventListener::respondToBackKey() {
    auto& input = scene().shared<Input>();
    if (input.asksForText())
        input.pressKey(Key::back);
    else
        scene().shared<ExitScreens>().AddEscEvent(scene().clock());
}
