#pragma once

#include "scene/Component.h"

// On what a button shows beside its price: as long as it is seen, a click there pays. `HastyTaps` lets nobody pay who taps on and on.
class PriceTag : public Component {};
