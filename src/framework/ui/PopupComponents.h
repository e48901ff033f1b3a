#pragma once

#include "scene/fwd.h"

// Makes the components known to templates from which the game's popups are put together.
void addPopupComponents(ComponentTypes& types);
// Makes the components known to templates that show what the player has.
void addStateComponents(ComponentTypes& types);
