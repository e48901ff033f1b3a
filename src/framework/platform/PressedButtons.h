#pragma once

#include "base/Event.h"

#include <string>

// Tells which button was pressed, as "/Popup(Clone)/Panel/ButtonYes": `scene.shared<PressedButtons>()`.
struct PressedButtons {
    Event<const std::string&> OnPressed;
};
