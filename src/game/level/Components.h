#pragma once

#include "scene/fwd.h"

// Makes known to templates what shows a level around its board.
void addLevelComponents(ComponentTypes& types);
