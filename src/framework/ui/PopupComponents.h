#pragma once

#include "scene/fwd.h"

// Makes what the game's popups are put together from known to templates.
void addPopupComponents(ComponentTypes& types);
// And what shows there what the player has.
void addStateComponents(ComponentTypes& types);
