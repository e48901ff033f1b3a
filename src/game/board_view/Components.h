#pragma once

#include "scene/fwd.h"

// Lets templates use the components that show a level's board.
void addBoardViewComponents(ComponentTypes& types);
