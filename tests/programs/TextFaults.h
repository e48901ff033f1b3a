#pragma once

#include "scene/fwd.h"

#include <string>
#include <vector>

// What a reader would stumble over on the screen as it is now, a line for each text: letters that are cut off, lie on others, are
// too small or unknown to the font, English ones in another language, and what code has forgotten to fill in.
std::vector<std::string> textFaults(Scene& scene);
