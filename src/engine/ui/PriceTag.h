#pragma once

#include "scene/Component.h"

// Lies on what a button shows beside its price: as long as that is seen, a click on the button
// pays. `HastyTaps` keeps those who tap on and on from paying.
class PriceTag : public Component {};
