#pragma once

#include <functional>
#include <string_view>

// A place that the player visits instead of the island. Its screen takes the island's camera, and
// the levels that he plays from there lead back to it. `scene.shared<Visit>()`
struct Visit {
    // Name of the place, for its music and for what lies behind its levels; empty: the player is on
    // the island.
    std::string_view place = {};
    std::function<int()> level = {};  // number of the next level, as it is counted there
    // Names the list of the stage that the player is in. Levels that come in stages have a list for
    // each, in the same zip.
    std::function<std::string_view()> stage = {};
};
