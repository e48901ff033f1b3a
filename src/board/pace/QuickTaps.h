#pragma once

// How many seconds before the last tile has landed the next group may already be tapped. Programs
// that play levels without a screen use the same value, so that a level takes the same course.
inline constexpr float quickTaps = 0.8f;
