#pragma once

#include "packs/Picture.h"

#include <array>
#include <vector>

// The scale at which pictures are usually seen on the screen. A picture that is drawn at a smaller scale is
// enlarged there.
constexpr float usualScale = 0.75f;

// Returns rectangles (left, top, width, height) that together hold all points of a picture except clear ones.
// The game draws only these, because phones are slow at filling many points. Returns none when it is as good
// to draw the whole picture. If a picture is enlarged on the screen, the rectangles fit more closely.
std::vector<std::array<int, 4>> filledParts(const Picture& picture, float scale = 1);
// Whether the part has only clear points. A part without any points doesn't count as clear: when it is
// stretched, it shows the points beside it.
bool isClear(const Picture& picture, const std::array<int, 4>& part);
