#pragma once

#include "files/Files.h"

#include <array>
#include <map>
#include <string>
#include <vector>

// The parts of a drawing that hide what is behind them, as rectangles measured from its pivot: left,
// top, width, height.
using Silhouette = std::vector<std::array<float, 4>>;

// The silhouettes of all that stands on islands, by the drawing's name.
std::map<std::string, Silhouette> readSilhouettes(const Path& content, const Path& cache);
