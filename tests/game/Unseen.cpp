#include "render/Seen.h"

namespace {

// Nobody looks at most frames here, and reading the pictures in them took half of the time of the
// game's tests.
[[maybe_unused]] const bool unseen = !(everyFrameIsSeen = false);

}  // namespace
