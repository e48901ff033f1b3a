#pragma once

#include <functional>
#include <string_view>

// A place that the player visits instead of the island. Its screen takes the island's camera, and the levels
// that he plays from there lead back to it. `scene.shared<Visit>()`
struct Visit {
    // Name of the place, which chooses the music and the picture behind its levels. Empty while the
    // player is on the island.
    std::string_view place = {};
    std::function<int()> level = {};  // number of the next level in this place
    // For levels that come in stages, each with its own list in the levels zip: names the list of the stage
    // that the player is in.
    std::function<std::string_view()> stage = {};
};
