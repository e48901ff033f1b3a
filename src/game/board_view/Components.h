#pragma once

#include "scene/fwd.h"

// Makes what shows a level known to templates.
void addBoardViewComponents(ComponentTypes& types);
