#include "render/Seen.h"

namespace {

// Tells the program that most frames in these tests aren't looked at. Loading the pictures for them took half
// of the tests' time.
[[maybe_unused]] const bool unseen = !(everyFrameIsSeen = false);

}  // namespace
