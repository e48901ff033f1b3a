#pragma once

#include "scene/Component.h"

// Marks a price on a button: while it is shown, a click on the button pays. `HastyTaps`
// makes sure that nobody pays by tapping on and on.
class PriceTag : public Component {};
