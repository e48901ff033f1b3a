#pragma once

// The next group may be tapped this many seconds before the last tile has landed. Programs that play levels
// without a screen use the same value, so that a level takes the same course.
inline constexpr float quickTaps = 0.8f;
