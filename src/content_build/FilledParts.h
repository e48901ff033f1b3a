#pragma once

#include "packs/Picture.h"

#include <array>
#include <vector>

constexpr float usualScale = 0.75f;  // a picture that is drawn smaller is enlarged on the screen

// Rectangles (left, top, width, height) that hold all points of a picture but clear ones, so that
// the game need not draw those: a phone's limit is how many points it fills. None when the whole
// picture is as good. Where a picture is enlarged, the rectangles fit more closely.
std::vector<std::array<int, 4>> filledParts(const Picture& picture, float scale = 1);
// Whether the part shows nothing. A part without any points isn't clear: stretched, it shows those
// beside it.
bool isClear(const Picture& picture, const std::array<int, 4>& part);
