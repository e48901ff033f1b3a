#pragma once

#include "scene/fwd.h"

// Registers the components of which the game's popups are made, so that templates can use them.
void addPopupComponents(ComponentTypes& types);
// Registers the components that show what the player has, so that templates can use them.
void addStateComponents(ComponentTypes& types);
