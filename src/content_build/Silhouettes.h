#pragma once

#include "files/Files.h"

#include <array>
#include <map>
#include <string>
#include <vector>

// Where a drawing isn't clear, as rectangles around its pivot: left, top, width, height. What is
// behind them isn't seen.
using Silhouette = std::vector<std::array<float, 4>>;

// The silhouettes of all that stands on islands, by the drawing's name.
std::map<std::string, Silhouette> readSilhouettes(const Path& content, const Path& cache);
