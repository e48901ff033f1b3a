#pragma once

#include "scene/fwd.h"

// Makes the cameras and renderers known to templates.
void addRenderComponents(ComponentTypes& types);
