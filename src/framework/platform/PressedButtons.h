#pragma once

#include "base/Event.h"

#include <string>

// What was pressed, as "/Popup(Clone)/Panel/ButtonYes", for whoever reports it: `scene.shared<PressedButtons>()`.
struct PressedButtons {
    Event<const std::string&> OnPressed;
};
