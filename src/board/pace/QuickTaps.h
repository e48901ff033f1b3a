#pragma once

// Seconds before the last tile has landed in which the next group may already go. Whoever plays a level without a screen
// takes the same, so that it runs the same course.
inline constexpr float quickTaps = 0.8f;
