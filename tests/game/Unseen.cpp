#include "render/Seen.h"

namespace {

// Reading what would be in frames that nobody looks at took half of the time of the game's tests.
[[maybe_unused]] const bool unseen = !(everyFrameIsSeen = false);

}  // namespace
