#pragma once

#include "widgets/LongList.h"

// Places a menu about somebody in a list. His row stays in sight above the menu's shade. The menu's
// bubble stands below the row, or above it if there is more room.
void standBeside(const SceneObject& menu, const LongList& list, std::size_t place);
