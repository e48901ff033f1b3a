#pragma once

#include "scene/fwd.h"

#include <string>
#include <vector>

// Faults of the texts on the screen as it is now, a line for each text: letters that are cut off, lie on
// others, are too small or missing in the font; English texts in another language; and what code has
// forgotten to fill in.
std::vector<std::string> textFaults(Scene& scene);
