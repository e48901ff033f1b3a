#pragma once

#include <functional>
#include <string_view>

// A place that the player visits instead of the island. Its screen takes the island's camera, and the levels that he plays
// from there lead back to it. `scene.shared<Visit>()`
struct Visit {
    // Names its tune, and what lies behind its levels; none: he is on the island.
    std::string_view place = {};
    std::function<int()> level = {};  // the next one's number, as he counts them there
    // Levels that come in stages are listed in several members of their zip: the one for the stage that he is in.
    std::function<std::string_view()> stage = {};
};
