#pragma once

#include "ui/LongList.h"

// A menu of what can be done with somebody in a list. He stays in sight above its shade, and its bubble hangs below him, or
// stands on his row where there is more room.
void standBeside(const SceneObject& menu, const LongList& list, std::size_t place);
