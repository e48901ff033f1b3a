#pragma once

#include "scene/fwd.h"

// Makes canvases, what lies on them, and what takes presses known to templates.
void addUiComponents(ComponentTypes& types);
