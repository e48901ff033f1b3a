#pragma once

#include "scene/fwd.h"

// Registers canvases, the things that lie on them, and all that takes presses, so that templates can
// use them.
void addUiComponents(ComponentTypes& types);
