#pragma once

#include "scene/fwd.h"

// Makes what the game's popups are put together from known to templates.
void addPopupComponents(ComponentTypes& types);
