#pragma once

#include "scene/fwd.h"

// Lets templates use the components that show a level around its board.
void addLevelComponents(ComponentTypes& types);
